/** What the entries of a card's menu do. Each tells the user how it went; the card tells its list. */
import { getMemoUrl } from '@common/pages/memoAddress'
import { DBUtil, isLocalSlug, type MemoRecord } from '@web/data'
import { copyWithFeedback, useSnackbar } from '@web/kit'
import { eventBus, eventTracker } from '@web/services'
import { useRootStore } from '@web/store'
import { storedMemoText } from '@web/content/text/plainText'
import { copyHtmlAndText } from '@web/content/text/richClipboard'
import { forgetPinTransfer, pinMemoWithTransfer } from '../pin/memoPinTransfer'
import { deleteMemos } from './deletion'
import type { Translate } from './times'

/**
 * `change` alters the card's own copy of the memo, while the three others report to whoever holds
 * the card.
 */
interface CardOfActions {
  t: Translate
  change: (changes: Partial<MemoRecord>) => void
  onRemoved: (memo: MemoRecord) => void
  onPinned: (memo: MemoRecord) => void
  onUnpinned: (memo: Pick<MemoRecord, 'slug' | 'pin'>) => void
}

export function useMemoActions({ t, change, onRemoved, onPinned, onUnpinned }: CardOfActions) {
  const snackbar = useSnackbar()
  const say = (key: string) => t(`components.Memo.messages.${key}`)

  /** Whether the service knows the memo; tells the user when it does not. */
  function isKnown({ slug }: MemoRecord): boolean {
    // Pinning and copying the link ask this first; the caller only has to stop, since the message
    // is already shown.
    if (!isLocalSlug(slug)) return true
    snackbar.error(say('offline_memo_reject'))
    return false
  }

  async function removeMemo(memo: MemoRecord) {
    // Where nothing was deleted, neither the tracker nor the list hears of it, and the card stays.
    if (!(await deleteMemos([memo], t))) return
    eventTracker.track('memo_delete')
    onRemoved(memo)
  }

  async function restoreMemo(memo: MemoRecord) {
    if (!(await DBUtil.restoreMemo(memo))) return void snackbar.error(say('restore_failed'))
    snackbar.success(say('restore_success'))
    // `onRemoved` is called for a restored memo too, because it leaves the list that it was
    // restored from.
    onRemoved(memo)
  }

  async function forceDeleteMemo(memo: MemoRecord) {
    if (await DBUtil.forceDeleteMemo(memo)) {
      snackbar.success(say('force_delete_success'))
      eventBus.emit('memo-deleted', memo)
      // Called only on success; after a failure the memo stays listed and the warning depends on
      // whether the data layer is offline.
      onRemoved(memo)
    } else snackbar.warning(say(DBUtil.isOffline ? 'force_delete_offline' : 'force_delete_changed'))
  }

  async function pinMemo(memo: MemoRecord) {
    if (!isKnown(memo)) return
    await pinMemoWithTransfer(memo, {
      t,
      // A function, not a value: the transfer compares the account at pinning with the one at
      // undo, and a fixed id would be equal to itself for good.
      account: () => useRootStore().me?.id,
      onPinned(previous) {
        // `previous` comes only when the pin moved away from another memo; that one is reported
        // before this card shows its own pin.
        if (previous) onUnpinned(previous)
        change({ pin: 1 })
        onPinned(memo)
      },
    })
  }

  async function unpinMemo(memo: MemoRecord) {
    // This comes before the attempt, so an undo that is still offered ends even if unpinning
    // fails.
    forgetPinTransfer()
    if (!(await DBUtil.unpinMemo(memo))) return void snackbar.error(say('unpin_failed'))
    change({ pin: 0 })
    // `memo` still carries the pin that it had when the action began, hence the copy with 0.
    onUnpinned({ ...memo, pin: 0 })
    snackbar.success(say('unpin_success'))
  }

  const copying = (what: string | Promise<void>) =>
    copyWithFeedback(what, { success: say('copy_success'), failure: say('copy_failed') })
  const copyMemo = ({ content }: MemoRecord) => copying(copyHtmlAndText(content, storedMemoText(content)))
  const copyLink = (memo: MemoRecord) => (isKnown(memo) ? copying(getMemoUrl(memo.slug)) : undefined)

  return { removeMemo, restoreMemo, forceDeleteMemo, pinMemo, unpinMemo, copyMemo, copyLink }
}
