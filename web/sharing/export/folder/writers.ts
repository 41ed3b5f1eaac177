/** Writing into a folder of the user's: through the desktop host, or with the directory access of a browser. */
import { download, DOWNLOAD_TIMEOUT_MS } from '@common/downloads'
import { host } from '@web/services'
import { cancelWith, mustBeDone, writeThroughHost } from '../hostFiles'

/** Paths have "/" between their folders. A file that exists is whole; every failure rejects. */
export interface ExportWriter {
  fileExists(path: string): Promise<boolean>
  writeBlob(path: string, content: Blob, onProgress?: (share: number) => void): Promise<void>
  writeStreamFromUrl(address: string, path: string): Promise<void>
}

class IpcFolderWriter implements ExportWriter {
  constructor(
    readonly rootPath: string,
    private readonly signal: AbortSignal,
  ) {
    cancelWith(signal, rootPath)
  }

  fileExists(relativePath: string) {
    return host.request('export:fileExists', { rootPath: this.rootPath, relativePath })
  }

  writeBlob(relativePath: string, content: Blob, onProgress?: (share: number) => void) {
    const { rootPath, signal } = this
    return writeThroughHost({ rootPath, relativePath }, content, { signal, onProgress })
  }

  async writeStreamFromUrl(url: string, relativePath: string) {
    const wish = { rootPath: this.rootPath, relativePath, url, timeout: DOWNLOAD_TIMEOUT_MS }
    mustBeDone(await host.request('export:writeFileFromUrl', wish))
  }
}

class DirectoryHandleWriter implements ExportWriter {
  constructor(
    readonly dirHandle: FileSystemDirectoryHandle,
    private readonly signal: AbortSignal,
  ) {}

  /** A browser fills a file only when it is closed: an empty one was left by a page that ended before. */
  async fileExists(path: string) {
    try {
      const { file } = await this.find(path, false)
      return (await file.getFile()).size > 0
    } catch {
      return false
    }
  }

  writeBlob(path: string, content: Blob) {
    return this.write(path, (stream) => stream.write(content))
  }

  writeStreamFromUrl(address: string, path: string) {
    const ask = (signal: AbortSignal) => fetch(address, { signal, cache: 'no-store' })
    return this.write(path, (stream) =>
      download(ask, (piece) => stream.write(piece), { signal: this.signal }),
    )
  }

  private async write(path: string, fill: (stream: FileSystemWritableFileStream) => Promise<void>) {
    const { folder, file } = await this.find(path, true)
    let stream: FileSystemWritableFileStream | undefined
    try {
      await fill((stream = await file.createWritable()))
      await stream.close()
    } catch (error) {
      await stream?.abort().catch(() => undefined)
      if (!(await this.fileExists(path))) await folder.removeEntry(file.name).catch(() => undefined)
      throw error
    }
  }

  private async find(path: string, create: boolean) {
    const names = path.split('/').filter(Boolean)
    const name = names.pop()
    if (!name) throw new Error('Invalid relative path')
    let folder = this.dirHandle
    for (const inner of names) folder = await folder.getDirectoryHandle(inner, { create })
    return { folder, file: await folder.getFileHandle(name, { create }) }
  }
}

interface FolderPicker {
  showDirectoryPicker?(options: { mode: 'readwrite' }): Promise<FileSystemDirectoryHandle>
}

const isChromeBrowser = () => /Chrome\//.test(navigator.userAgent) && !/Edg\/|OPR\//.test(navigator.userAgent)

export const isFolderExportSupported = (): boolean =>
  host.kind === 'desktop' || ('showDirectoryPicker' in window && isChromeBrowser())

/**
 * Asks for a folder and makes one of this name in it, unless that is the folder's own name: there an export goes on. Null
 * when the user doesn't choose.
 */
export async function pickExportFolder(name: string, signal: AbortSignal): Promise<ExportWriter | null> {
  if (host.kind === 'desktop') {
    const { rootPath, error } = await host.request('export:pickDirectory', { subfolderName: name })
    if (error) throw new Error(error)
    return rootPath ? new IpcFolderWriter(rootPath, signal) : null
  }
  try {
    const chosen = await (window as FolderPicker).showDirectoryPicker!({ mode: 'readwrite' })
    const folder = chosen.name === name ? chosen : await chosen.getDirectoryHandle(name, { create: true })
    return new DirectoryHandleWriter(folder, signal)
  } catch (error) {
    if ((error as Error).name === 'AbortError') return null
    throw error
  }
}
