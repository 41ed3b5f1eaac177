import { fileURLToPath } from 'node:url'
import type { Plugin, Rolldown } from 'vite'

/**
 * Lets the first view load beside the entry script, which else would ask for it only after it has run.
 * `views` names the modules that the page shows first, to a visitor and to a user; `firstView.js` chooses.
 */
export function loadFirstViewEarly(views: { visitor: string[]; user: string[] }): Plugin {
  return {
    name: 'first-views',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle, path }) {
        if (!bundle || path !== '/index.html') return undefined
        const files = (modules: string[]) =>
          filesOf(modules, bundle)
            .filter((file) => !html.includes(file))
            .join(' ')
        const attrs = {
          src: '/firstView.js',
          'data-visitor': files(views.visitor),
          'data-user': files(views.user),
        }
        return [{ tag: 'script', attrs, injectTo: 'head-prepend' }]
      },
    },
  }
}

/** The scripts and styles that hold these modules, with all that they import. */
function filesOf(modules: string[], bundle: Rolldown.OutputBundle): string[] {
  const chunks = Object.values(bundle).filter((output) => output.type === 'chunk')
  const files = new Set<string>()
  const add = (chunk: Rolldown.OutputChunk | undefined) => {
    if (!chunk || files.has(chunk.fileName)) return
    files.add(chunk.fileName)
    for (const style of chunk.viteMetadata?.importedCss ?? []) files.add(style)
    for (const name of chunk.imports) add(chunks.find(({ fileName }) => fileName === name))
  }
  for (const module of modules) {
    const path = fileURLToPath(new URL(`../web/${module}`, import.meta.url))
    const chunk = chunks.find(({ moduleIds }) => moduleIds.some((id) => id.split('?')[0] === path))
    if (!chunk) throw new Error(`A first view has gone: name its new module instead of "${module}"`)
    add(chunk)
  }
  return [...files]
}
