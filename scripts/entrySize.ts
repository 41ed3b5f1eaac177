import type { Plugin, Rolldown } from 'vite'

/**
 * Fails the build when the script that every page runs first has outgrown its limit, and names its largest parts. What
 * only some views need belongs behind `() => import(…)`; a rise that every page needs raises the limit.
 */
export function watchEntrySize(limitKb: number): Plugin {
  return {
    name: 'entry-size',
    // The limit is for the script as it is shipped: made small.
    apply: ({ build }, { command }) => command === 'build' && build?.minify !== false,
    generateBundle(_options, bundle) {
      for (const chunk of Object.values(bundle)) {
        if (chunk.type !== 'chunk' || !chunk.facadeModuleId?.endsWith('/web/index.html')) continue
        const chunks = withImports(chunk, bundle)
        const sizeKb = Math.round(Buffer.byteLength(chunks.map(({ code }) => code).join('')) / 1000)
        if (sizeKb <= limitKb) continue
        const sizes = new Map<string, number>()
        for (const [path, { renderedLength }] of chunks.flatMap(({ modules }) => Object.entries(modules))) {
          const part = partOf(path)
          sizes.set(part, (sizes.get(part) ?? 0) + renderedLength)
        }
        const largest = [...sizes].sort(([, a], [, b]) => b - a).slice(0, 12)
        this.error(
          `The entry script has ${sizeKb} KB, and its limit is ${limitKb}. Load what only some views need with ` +
            `"() => import(…)". Its largest parts, before they are made small:\n` +
            largest.map(([part, size]) => `  ${part} ${Math.round(size / 1000)} KB`).join('\n'),
        )
      }
    },
  }
}

/** A script and all that it loads before it runs. */
export function withImports(
  first: Rolldown.OutputChunk,
  bundle: Rolldown.OutputBundle,
): Rolldown.OutputChunk[] {
  const chunks = new Set([first])
  for (const { imports } of chunks)
    for (const name of imports) chunks.add(bundle[name] as Rolldown.OutputChunk)
  return [...chunks]
}

/** The package, or the folder of ours, that a module belongs to. */
const partOf = (path: string): string =>
  /^.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(path)?.[1] ?? /(?:web|common)\/[^/]+/.exec(path)?.[0] ?? path
