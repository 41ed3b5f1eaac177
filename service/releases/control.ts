import { createHash } from 'node:crypto'
import type { InstallerFeed, Release } from '@common/host/updates'
import type { Controls } from '../control/controls'
import { announcements } from './releases'

interface ControlRelease extends Partial<Omit<Release, 'url'>> {
  version: string
  /** The content of the installer, for every system. */
  installer?: string
  /** One byte of it changes after its checksum was taken. */
  isDamaged?: boolean
  /** Further files by their name, in Base64: "app-mac-arm64.zip". */
  files?: Record<string, string>
}

export const releaseControls: Controls = {
  'POST release': ({ backend, body }) => {
    const { installer = 'installer', isDamaged, files = {}, ...release } = body as ControlRelease
    const content = Buffer.from(installer)
    const sha512 = createHash('sha512').update(content).digest('base64')
    const feed: InstallerFeed = { version: release.version, file: 'installer.bin', sha512 }
    if (isDamaged) content[0]! ^= 1
    const served = new Map<string, Uint8Array | string>([[feed.file, content]])
    for (const system of ['linux', 'mac', 'windows'])
      served.set(`latest-${system}.json`, JSON.stringify(feed))
    for (const [name, file] of Object.entries(files)) served.set(name, Buffer.from(file, 'base64'))
    announcements.set(backend, { release: { isFullUpdate: true, ...release }, files: served })
  },
}
