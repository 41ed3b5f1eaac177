import { join } from 'node:path'
import type { UpdateInfo } from '@common/host/updates'
import { compareAppVersions } from '@common/versions'
import type { HostBasics } from '../basics'
import { folderNames } from '../folders'
import type { UpdaterNeeds } from './downloads'
import { IncrementalUpdater } from './incrementalUpdater'
import { Updater } from './updater'

interface UpdatesNeeds extends Omit<UpdaterNeeds, 'folder'> {
  quitInOrder: () => Promise<void>
  restart: () => Promise<void>
}

/** HarmonyOS and the store of macOS bring their updates themselves. */
export const hasUpdates = ({
  desktop,
  configuration,
}: Pick<HostBasics, 'desktop' | 'configuration'>): boolean =>
  desktop.system !== 'ohos' && configuration.storeAddress === null

/** Holds the release that the main page has found, and hands it to the updater of its kind. */
export class Updates {
  private updateInfo: UpdateInfo | null = null
  private readonly updater: Updater
  private readonly increment: IncrementalUpdater

  constructor(private readonly needs: UpdatesNeeds) {
    const folder = join(needs.configuration.userDataFolder, folderNames.updates)
    this.updater = new Updater({ ...needs, folder })
    this.increment = new IncrementalUpdater({ ...needs, folder })
  }

  /** Never an older release, whoever offers it: its faults are known. */
  take(info: UpdateInfo): void {
    const isNewer = compareAppVersions(this.needs.configuration.version, info.version).code === 1
    this.updateInfo = isNewer && hasUpdates(this.needs) ? info : null
  }

  /** A user who asks for an archive that can't be had is told so; the check at the start stays silent. */
  async download({ isAskedFor }: { isAskedFor: boolean }): Promise<void> {
    const info = this.updateInfo
    if (!info) return
    if (info.updateType === 'OPEN_ALL_UPDATE') await this.updater.checkUpdate(info)
    else if (this.increment.isWorthTrying(info)) await this.increment.downloadNow(info)
    else if (isAskedFor) this.needs.tell('updateError', undefined)
  }

  async install(): Promise<void> {
    if (!this.updateInfo) return
    const { store, quitInOrder, restart } = this.needs
    const isFull = this.updateInfo.updateType === 'OPEN_ALL_UPDATE'
    if (!(await (isFull ? this.updater.installNow() : this.increment.install()))) return
    store.set('appUpdated', true)
    await (isFull ? quitInOrder() : restart())
  }

  /** An archive that waits is installed when the windows are gone. Whoever has quit wants no restart. */
  async installAtQuit(): Promise<void> {
    if (this.updateInfo?.updateType !== 'OPEN_PART_UPDATE') return
    if (await this.increment.install()) this.needs.store.set('appUpdated', true)
  }
}
