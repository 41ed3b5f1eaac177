/**
 * Most releases change only the application's own files. Their archive is downloaded, checked and unpacked apart
 * from the client, whose files are not touched before the user restarts or quits.
 */
import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { Release } from '@common/host/updates'
import { EnhancedLogger } from '../log/logging'
import { unpackArchive } from './archive'
import { downloadFile, type UpdaterNeeds } from './downloads'
import { installMac, installWin, remove, type Unpacked } from './replaceResources'

const WAITING_KEY = 'downloadIncUpdatePackage'

const log = new EnhancedLogger('app')

const failureKeyOf = (version: string): string => `updateError-${version}`

function getIncrementalAppZipName(platform: string, arch: string): string {
  const system = /^(darwin|mac)$/.test(platform) ? 'mac' : /^win(32|dows)?$/.test(platform) ? 'win' : null
  if (!system) throw new Error(`Unsupported platform for incremental app zip: ${platform}`)
  if (arch !== 'x64' && arch !== 'arm64') throw new Error(`Unsupported arch for incremental app zip: ${arch}`)
  return `app-${system}-${arch}.zip`
}

export class IncrementalUpdater {
  private isBusy = false
  private waiting: (Unpacked & { version: string }) | null = null
  private readonly folder: string

  constructor(private readonly needs: UpdaterNeeds) {
    this.folder = join(needs.folder, 'archive')
  }

  /** Linux has no archives, and a version whose archive has failed before is not tried again. */
  isWorthTrying({ version }: Release): boolean {
    const { desktop, store } = this.needs
    return desktop.system !== 'linux' && store.get(failureKeyOf(version)) !== true
  }

  async downloadNow(release: Release): Promise<void> {
    const { desktop, store, tell } = this.needs
    const { version, url, upDateUrl } = release
    if (this.waiting?.version === version) return tell('downloaded', true)
    await this.alone(version, async () => {
      const name = getIncrementalAppZipName(desktop.system, desktop.installation?.arch ?? process.arch)
      const [archive, folder] = [join(this.folder, 'app.zip'), join(this.folder, 'unpacked')]
      await this.discard()
      await mkdir(this.folder, { recursive: true, mode: 0o700 })
      // The time keeps caches from answering.
      await downloadFile(this.needs, upDateUrl || `${url}/${name}?version=${Date.now()}`, archive)
      this.waiting = { version, folder, checksums: await unpackArchive(archive, folder) }
      store.set(WAITING_KEY, true)
      tell('downloaded', true)
    })
  }

  /** Answers whether the new files are in place: they run from the next start on. */
  async install(): Promise<boolean> {
    const { waiting } = this
    const { installation, system } = this.needs.desktop
    if (!waiting || !installation) return false
    return this.alone(waiting.version, async () => {
      await (system === 'windows' ? installWin : installMac)(installation, waiting)
      log.info('更新完成，等待重启...')
      await this.discard().catch((error: unknown) => log.warn('The archive was not removed', error))
    })
  }

  /** One step at a time. Answers whether it was done; the page hears of a failure. */
  private async alone(version: string, step: () => Promise<void>): Promise<boolean> {
    const { desktop, store, tell } = this.needs
    if (this.isBusy) return false
    this.isBusy = true
    try {
      await step()
      return true
    } catch (error) {
      log.error('incremental update error', error)
      // Windows would ask for the administrator's leave at every start.
      if (desktop.system === 'windows') store.set(failureKeyOf(version), true)
      await this.discard().catch(() => undefined)
      tell('updateError', undefined)
      return false
    } finally {
      this.isBusy = false
    }
  }

  private discard(): Promise<void> {
    this.waiting = null
    this.needs.store.set(WAITING_KEY, false)
    return remove(this.folder)
  }
}
