import { createHash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

/** Beside the pages. The page server reads it. */
export const DIGESTS_FILE = 'digests.json'

export const digestOf = (text: string | Buffer) =>
  `sha256-${createHash('sha256').update(text).digest('base64')}`

/**
 * Writes down the digests of all scripts and styles, as an import map. A tab in a browser can outlive the server of its
 * pages, and any program can take that port then. With the map in the page, what loads later is ours, or doesn't load.
 */
export function writePartDigests(): Plugin {
  return {
    name: 'part-digests',
    apply: 'build',
    transform: {
      filter: { id: /vite\/preload-helper/ },
      handler(code) {
        // Browsers look scripts up in the map by themselves, but not styles. One that was asked for already would load twice.
        const link = 'link.href = dep.href;'
        if (!code.includes(link)) this.error('Styles can no longer be checked: Vite loads them in a new way.')
        const check = `if (isCss && !preloadedHrefs.all.has(dep.href)) link.integrity = digests()[dep.pathname] ?? '';`
        return `${code.replace(link, check + link)}
          let known
          function digests() {
            const map = document.querySelector('script[type=importmap]')
            return (known ??= map ? JSON.parse(map.text).integrity : {})
          }`
      },
    },
    writeBundle({ dir }, bundle) {
      const parts = Object.keys(bundle).filter((file) => /\.(js|css)$/.test(file))
      const integrity = Object.fromEntries(
        parts.map((file) => [`/${file}`, digestOf(readFileSync(join(dir!, file)))]),
      )
      writeFileSync(join(dir!, DIGESTS_FILE), JSON.stringify({ integrity }))
    },
  }
}
