import type { DataContext } from '../context'
import { refreshExpiredFiles } from '../files/refreshFiles'
import { announceMemos } from '../memos/announce'
import type { MemoRecord } from '../records'

/**
 * Replaces expired addresses of attachments behind the back of a list that shows the memos already. Whoever
 * shows one hears of it when the new addresses are here.
 */
export function refreshAddresses(context: DataContext, memos: readonly MemoRecord[]): void {
  const withFiles = memos.filter(({ files }) => files?.length)
  if (!withFiles.length || context.state.isOffline) return
  refreshExpiredFiles(context, withFiles)
    .then(async (hasNewAddresses) => {
      if (hasNewAddresses)
        await announceMemos(
          context,
          withFiles.map(({ slug }) => slug),
        )
    })
    .catch((error) => context.services.environment.log.warn('Addresses stay expired', error))
}
