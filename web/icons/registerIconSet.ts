import { spriteSymbol } from './spriteSymbol'

const files = import.meta.glob<string>('./*.svg', { query: '?raw', import: 'default', eager: true })

/** Names by which views draw the icons: the files' names without ".svg", exactly as written. */
export const iconNames: readonly string[] = Object.keys(files)
  .map((path) => path.slice('./'.length, -'.svg'.length))
  .sort((a, b) => (a < b ? -1 : 1))

/** Puts every icon once into the page. Runs at the page's start, before the first view. */
export function registerIconSet() {
  const sprite = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
  // Not "display: none": that would switch off the masks and gradients inside.
  sprite.style.cssText = 'position: absolute; width: 0; height: 0; overflow: hidden'
  sprite.setAttribute('aria-hidden', 'true')
  sprite.innerHTML = iconNames
    .map((name) => spriteSymbol(name, files[`./${name}.svg`] ?? '').content)
    .join('')
  document.body.prepend(sprite)
}
