import { spriteSymbol } from './spriteSymbol'

const files = import.meta.glob<string>('./*.svg', { query: '?raw', import: 'default', eager: true })

/** Names by which views draw the icons: the files' names without ".svg", exactly as written. */
export const iconNames: readonly string[] = Object.keys(files)
  .map((path) => path.slice('./'.length, -'.svg'.length))
  .sort((a, b) => (a < b ? -1 : 1))

/** Puts every icon once into the page. */
export function registerIconSet() {
  const symbols = iconNames.map((name) => spriteSymbol(name, files[`./${name}.svg`] ?? '').content)
  const isPlain = (symbol: string) => !/\burl\(/.test(symbol)
  // Hidden like this they cost nothing until one is drawn, which the start of a page feels. Masks and gradients
  // would be switched off.
  addSprite(symbols.filter(isPlain), 'display: none')
  addSprite(
    symbols.filter((symbol) => !isPlain(symbol)),
    'position: absolute; width: 0; height: 0; overflow: hidden',
  )
}

function addSprite(symbols: readonly string[], style: string): void {
  const sprite = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
  sprite.style.cssText = style
  sprite.setAttribute('aria-hidden', 'true')
  sprite.innerHTML = symbols.join('')
  document.body.prepend(sprite)
}
