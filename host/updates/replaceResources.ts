/**
 * Lays new files over the application's resources, so that a failure at any step leaves the old ones. Other programs
 * of the user could have changed them since they were unpacked: what is put in place are copies that were checked
 * where they lie.
 */
import { randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { cp, readdir, readFile, rename, rm } from 'node:fs/promises'
import { join, relative, sep } from 'node:path'
import type { DesktopInstallation } from '../platform/desktop'
import { checksumOf, type Checksums } from './archive'

export interface Unpacked {
  folder: string
  checksums: Checksums
}

export const remove = (path: string): Promise<void> => rm(path, { recursive: true, force: true })

async function check(path: string, checksum: string | undefined): Promise<void> {
  if (checksumOf(await readFile(path)) !== checksum)
    throw new Error(`A file has changed since it was unpacked: ${path}`)
}

/** Builds each changed folder anew beside the old one. Only when all are whole do they change places. */
export async function installMac(
  { resourcesFolder }: DesktopInstallation,
  { folder, checksums }: Unpacked,
): Promise<void> {
  const names = [...new Set([...checksums.keys()].map((file) => file.split('/')[0]!))]
  const done: [from: string, to: string][] = []
  async function move(from: string, to: string): Promise<void> {
    await rename(from, to)
    done.unshift([from, to])
  }
  try {
    for (const name of names) {
      const place = join(resourcesFolder, name)
      await Promise.all([remove(`${place}.new`), remove(`${place}.back`)])
      if (existsSync(place)) await cp(place, `${place}.new`, { recursive: true, verbatimSymlinks: true })
    }
    for (const [file, checksum] of checksums) {
      const copy = join(resourcesFolder, file.replace(/^[^/]+/, '$&.new'))
      // A link in its place would be checked, and lead to something else afterwards.
      await cp(join(folder, file), copy, { dereference: true })
      await check(copy, checksum)
    }
    for (const name of names) {
      const place = join(resourcesFolder, name)
      if (existsSync(place)) await move(place, `${place}.back`)
      await move(`${place}.new`, place)
    }
  } catch (error) {
    for (const [from, to] of done) await rename(to, from)
    for (const name of names) await remove(join(resourcesFolder, `${name}.new`))
    throw error
  }
}

/**
 * Only an administrator may write there. So the files are first copied beside the resources, where nobody else can
 * change them any more, and checked. Where laying them over the old ones breaks off, those are put back.
 */
export async function installWin(
  installation: DesktopInstallation,
  { folder, checksums }: Unpacked,
): Promise<void> {
  const { resourcesFolder } = installation
  const fresh = `${resourcesFolder}.${randomUUID()}`
  const backup = `${fresh}.back`
  await installation.asAdministrator('kovra', async (run) => {
    const copy = (source: string, target: string): Promise<void> =>
      run('xcopy', [source, target, '/s', '/e', '/y', '/i'])
    try {
      await copy(folder, fresh)
      await checkAll(fresh, checksums)
      await copy(resourcesFolder, backup)
      await copy(fresh, resourcesFolder).catch(async (error: unknown) => {
        await copy(backup, resourcesFolder)
        throw error
      })
    } finally {
      for (const place of [fresh, backup])
        if (existsSync(place)) await run('cmd', ['/c', 'rmdir', '/s', '/q', place])
    }
  })
}

/** The folder must hold these files and no other. */
async function checkAll(folder: string, checksums: Checksums): Promise<void> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const files = entries.filter((entry) => !entry.isDirectory())
  if (files.length !== checksums.size) throw new Error(`${folder} holds other files than were unpacked`)
  for (const { parentPath, name } of files) {
    const path = join(parentPath, name)
    await check(path, checksums.get(relative(folder, path).replaceAll(sep, '/')))
  }
}
