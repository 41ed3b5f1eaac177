import { realpath } from 'node:fs/promises'
import { dirname, isAbsolute, join, relative, resolve, sep } from 'node:path'
import type { ExportPlace } from '@common/host/exportMessages'

export function isBelow(folder: string, path: string): boolean {
  const way = relative(folder, path)
  return way !== '' && way.split(sep)[0] !== '..' && !isAbsolute(way)
}

/** Where a path leads once links are followed, as far as it exists. */
const followed = (path: string): Promise<string> =>
  realpath(path).catch(async (error: unknown) => {
    if (dirname(path) === path) throw error
    return join(await followed(dirname(path)), relative(dirname(path), path))
  })

/** The folders and files that the user has chosen for exports since the client started. No page writes elsewhere. */
export class PickedPlaces {
  private readonly folders = new Set<string>()
  private readonly files = new Set<string>()

  addFolder(path: string): void {
    this.folders.add(resolve(path))
  }

  addFile(path: string): void {
    this.files.add(resolve(path))
  }

  /** The path of a place, or null when the page may not have it. */
  async pathOf({ rootPath, relativePath }: ExportPlace): Promise<string | null> {
    const path = resolve(join(rootPath, relativePath))
    const isAllowed = this.files.has(path) || (await this.holds(resolve(rootPath), path))
    return isAllowed ? path : null
  }

  async isInFolder(path: string): Promise<boolean> {
    for (const folder of this.folders)
      if (folder === resolve(path) || (await this.holds(folder, resolve(path)))) return true
    return false
  }

  private async holds(folder: string, path: string): Promise<boolean> {
    return (
      this.folders.has(folder) &&
      isBelow(folder, path) &&
      isBelow(await followed(folder), await followed(path))
    )
  }
}
