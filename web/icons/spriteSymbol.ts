/** One icon, ready to stand in the page's sprite. */
export interface SpriteSymbol {
  id: string
  use: string
  viewBox: string
  /** The drawing as markup of one symbol element. */
  content: string
}

/**
 * Turns the text of an icon file into a symbol. All symbols share the page's document: ids inside a
 * drawing get the symbol's id in front, so that two icons never catch each other's masks and gradients.
 */
export function spriteSymbol(name: string, file: string): SpriteSymbol {
  const id = `icon-${name}`
  const [, rootAttributes, drawing] = /<svg\b([^>]*)>([\s\S]*)<\/svg>/.exec(file) ?? []
  if (rootAttributes === undefined || drawing === undefined) throw new Error(`${name}.svg holds no drawing`)
  const attributes = rootAttributes
    .replace(/\s(width|height|preserveAspectRatio|id)="[^"]*"/g, '')
    // Who draws an icon large may ask for a finer line.
    .replace(/\sstroke-width="([^"]*)"/, '$& style="stroke-width: var(--icon-line, $1)"')
    .trim()
  const content = drawing
    .trim()
    .replace(/(\sid=")([^"]+)/g, `$1${id}_$2`)
    .replace(/(url\(#)([^)]+)/g, `$1${id}_$2`)
    .replace(/(\shref="#)([^"]+)/g, `$1${id}_$2`)
  return {
    id,
    use: `${id}-usage`,
    viewBox: /\bviewBox="([^"]*)"/.exec(attributes)?.[1] ?? '',
    content: `<symbol ${attributes} id="${id}">${content}</symbol>`,
  }
}
