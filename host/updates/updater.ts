/** Downloads the installer of a release, and runs it only while it has the checksum that its feed names. */
import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, rm } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { isRecord, isText } from '@common/checks'
import { isVersion, type InstallerFeed, type Release } from '@common/host/updates'
import { compareAppVersions } from '@common/versions'
import { EnhancedLogger } from '../log/logging'
import { downloadFile, downloadText, type UpdaterNeeds } from './downloads'

const log = new EnhancedLogger('app')

class ChecksumMismatch extends Error {
  override message = 'sha512 checksum mismatch'
}

/**
 * Here `sha512` is the base64 text from the feed, not hex, and `verify` compares it as it stands.
 */
interface Installer {
  path: string
  sha512: string
}

const isFeed = (value: unknown): value is InstallerFeed =>
  isRecord(value) && isVersion(value.version) && isText(value.file) && isText(value.sha512)

async function verify({ path, sha512 }: Installer): Promise<void> {
  const hash = createHash('sha512')
  for await (const piece of createReadStream(path)) hash.update(piece as Buffer)
  if (hash.digest('base64') !== sha512) throw new ChecksumMismatch()
}

/**
 * Control runs from `checkUpdate` through the feed to `downloadNow`, and later from `installNow`
 * to the system's installer. Both public methods go through `alone`, which guards the shared
 * `isBusy` and `installer`. `installer` is set only after its file has passed `verify`, and a
 * failed step clears it together with the folder, so a retry starts from nothing.
 */
export class Updater {
  private isBusy = false
  private installer: Installer | null = null
  private readonly folder: string

  constructor(private readonly needs: UpdaterNeeds) {
    this.folder = join(needs.folder, 'installer')
  }

  async checkUpdate({ url, upDateUrl }: Release): Promise<void> {
    const { configuration, desktop, tell } = this.needs
    const address = `${(upDateUrl || url).replace(/\/$/, '')}/latest-${desktop.system}.json`
    await this.alone(async () => {
      tell('checkUpdateOf', true)
      const feed: unknown = JSON.parse(await downloadText(this.needs, address))
      if (!isFeed(feed)) throw new Error('The feed names no installer')
      if (compareAppVersions(configuration.version, feed.version).code !== 1) return tell('noUpdate', true)
      tell('checkUpdateOf', false)
      // An installer with the same checksum is already here and verified, so the page hears at
      // once that it is ready.
      if (this.installer?.sha512 !== feed.sha512)
        await this.downloadNow(new URL(feed.file, address), feed.sha512)
      tell('downloaded', true)
    })
  }

  private async downloadNow(source: URL, sha512: string): Promise<void> {
    await this.discard()
    await mkdir(this.folder, { recursive: true, mode: 0o700 })
    // The system knows by the extension how to run it. Nothing else of the name is the feed's to choose.
    const [extension = ''] = /^\.\w+$/.exec(extname(source.pathname)) ?? []
    // "/setup.exe" becomes "kovra.exe", and a path without a plain extension becomes "kovra".
    const installer = { path: join(this.folder, `kovra${extension}`), sha512 }
    await downloadFile(this.needs, source.href, installer.path)
    await verify(installer)
    // Set last: a download or check that throws leaves `installer` null.
    this.installer = installer
  }

  /** Answers whether the installer runs: the client must end then. */
  installNow(): Promise<boolean> {
    return this.alone(async () => {
      const { installation } = this.needs.desktop
      if (!this.installer) throw new Error('No installer was downloaded')
      if (!installation) throw new Error('This copy of the client was not installed, and cannot be replaced')
      // The file has lain on the disk since its first check and may have changed, so it is read
      // again right before it runs.
      await verify(this.installer)
      await installation.runInstaller(this.installer.path)
    })
  }

  /** One step at a time. Answers whether it was done; the page hears of a failure. */
  private async alone(step: () => Promise<void>): Promise<boolean> {
    if (this.isBusy) {
      log.info('downloadNow 正在下载中,不重复下载')
      return false
    }
    // No `await` stands between the test and this line, so two calls in a row cannot both get in.
    // The later one gets false and does not wait.
    this.isBusy = true
    try {
      await step()
      return true
    } catch (error) {
      log.error('update error', error)
      // A folder that can't be removed must not keep the page from hearing of the first error.
      await this.discard().catch(() => undefined)
      this.needs.tell('updateError', error instanceof ChecksumMismatch ? 'sha512校验失败' : undefined)
      return false
    } finally {
      this.isBusy = false
    }
  }

  private discard(): Promise<void> {
    // Forgotten before the files go, so that a failing removal leaves nothing to run.
    this.installer = null
    return rm(this.folder, { recursive: true, force: true })
  }
}
