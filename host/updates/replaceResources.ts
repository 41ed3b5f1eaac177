/** Lays new files over the application's resources, so that a failure at any step leaves the old ones. */
import { existsSync } from 'node:fs'
import { cp, readFile, rename, rm } from 'node:fs/promises'
import { join } from 'node:path'
import type { DesktopInstallation } from '../platform/desktop'

export interface Unpacked {
  folder: string
  /** Their paths inside it. */
  files: readonly string[]
}

export const remove = (path: string): Promise<void> => rm(path, { recursive: true, force: true })

/** Builds each changed folder anew beside the old one. Only when all are whole do they change places. */
export async function installMac(
  { resourcesFolder }: DesktopInstallation,
  { folder, files }: Unpacked,
): Promise<void> {
  const names = [...new Set(files.map((file) => file.split('/')[0]!))]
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
      await cp(join(folder, name), `${place}.new`, { recursive: true })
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

/** Only an administrator may write there, by one copy. Where that breaks off, a second one puts the old files back. */
export async function installWin(
  installation: DesktopInstallation,
  { folder, files }: Unpacked,
): Promise<void> {
  const { resourcesFolder } = installation
  const backup = `${folder}.back`
  const copyOver = (source: string): Promise<void> =>
    installation.runAsAdministrator('kovra', 'xcopy', [source, resourcesFolder, '/s', '/e', '/y', '/i'])
  const replaced = files.filter((file) => existsSync(join(resourcesFolder, file)))
  await remove(backup)
  for (const file of replaced) await cp(join(resourcesFolder, file), join(backup, file))
  try {
    await copyOver(folder)
  } catch (error) {
    // A user who has just refused is not asked again.
    if (!(await areAlike(replaced, backup, resourcesFolder))) await copyOver(backup)
    throw error
  }
}

async function areAlike(files: readonly string[], folder: string, other: string): Promise<boolean> {
  for (const file of files) {
    const now = await readFile(join(other, file)).catch(() => null)
    if (!now?.equals(await readFile(join(folder, file)))) return false
  }
  return true
}
