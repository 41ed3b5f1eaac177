import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

interface PackageRecord {
  name: string
  version: string
  license?: string
  repository?: string | { url: string }
  homepage?: string
}

function licenceOf(folder: string): string {
  const { name, version, license, repository, homepage } = JSON.parse(
    readFileSync(join(folder, 'package.json'), 'utf8'),
  ) as PackageRecord
  const source = (typeof repository === 'object' ? repository.url : repository) ?? homepage ?? ''
  const texts = readdirSync(folder, { withFileTypes: true })
    .filter((file) => file.isFile() && /^(licen[cs]e|copying|notice)/i.test(file.name))
    .map((file) => readFileSync(join(folder, file.name), 'utf8').trim())
  return [`${name} ${version} (${license})`, `Source: ${source.replace(/^git\+/, '')}`, ...texts].join('\n\n')
}

/**
 * Writes down the licences of all packages that the pages carry, and where the source of each is. Workers are built
 * apart: they take the same plugin, and come first.
 */
export function collectLicences(fileName: string): { pages: Plugin; workers: Plugin } {
  const folders = new Set<string>()
  const look: Plugin['generateBundle'] = (_options, bundle) => {
    for (const output of Object.values(bundle))
      for (const module of output.type === 'chunk' ? output.moduleIds : []) {
        const [folder] = /^.*node_modules\/(?:@[^/]+\/)?[^/]+/.exec(module.replace(/^\0/, '')) ?? []
        if (folder) folders.add(folder)
      }
  }
  return {
    workers: { name: 'licences-of-workers', generateBundle: look },
    pages: {
      name: 'licences',
      apply: 'build',
      generateBundle(options, bundle, isWrite) {
        look.call(this, options, bundle, isWrite)
        const source = [...folders]
          .sort()
          .map(licenceOf)
          .join(`\n\n${'-'.repeat(80)}\n\n`)
        this.emitFile({ type: 'asset', fileName, source })
      },
    },
  }
}
