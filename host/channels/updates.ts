/** What the main page says about a newer release. */
import { oneOf } from '@common/checks'
import { isRelease, type UpdateInfo } from '@common/host/updates'
import type { HostBasics } from '../basics'
import type { Updates } from '../updates/updates'
import type { MainWindowController } from '../windows/mainWindow'
import { command, nothing, type Channel } from './ipcHub'

const isUpdateType = oneOf('OPEN_ALL_UPDATE', 'OPEN_PART_UPDATE')
const isUpdateInfo = (value: unknown): value is UpdateInfo =>
  isRelease(value) && 'updateType' in value && isUpdateType(value.updateType)

interface Needs extends Pick<HostBasics, 'store'> {
  updates: Updates
  mainWindow: MainWindowController
}

export const updateChannels = ({ store, updates, mainWindow }: Needs): readonly Channel[] => [
  command('appUpdate', isUpdateInfo, (info) => {
    updates.take(info)
    return updates.download({ isAskedFor: false })
  }),
  command('appUpdateInfo', isUpdateInfo, (info) => updates.take(info)),
  command('appUpdateForView', isUpdateInfo, (info) => {
    updates.take(info)
    if (info.needUpdate && info.show) mainWindow.showUpdateWindow()
  }),
  command('downloadNow', nothing, () => updates.download({ isAskedFor: true })),
  command('installNow', nothing, () => updates.install()),
  command('installAndReluanch', nothing, () => updates.install()),
  // No update has a window of its own, so there is none to close. Pages of other versions may still ask.
  command('cancelCheckUpdate', nothing, () => undefined),
  command('cancel-updated-startup-params', nothing, () => void store.set('appUpdated', false)),
]
