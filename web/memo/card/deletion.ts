/** Deletes memos in a way that can be undone while the snackbar says so. */
import { DBUtil, type MemoRecord } from '@web/data'
import { useSnackbar } from '@web/kit'
import { eventBus } from '@web/services'
import type { Translate } from './times'

declare module '@web/services/eventBus' {
  interface BusEvents {
    /** The user deleted a memo, or deleted it for good. */
    'memo-deleted': MemoRecord
    /** It is back. */
    'memo-delete-undone': MemoRecord
  }
}

/** What the snackbar on screen brings back: memos deleted in quick succession come back together. */
let undoable: readonly MemoRecord[] = []

export async function deleteMemo(memo: MemoRecord, t: Translate): Promise<boolean> {
  const snackbar = useSnackbar()
  if (!(await DBUtil.deleteMemo(memo, true))) {
    snackbar.error(t('components.Memo.messages.delete_failed'))
    return false
  }
  // This offer stands by itself; that of a deleted tag must not bring the memo back.
  await DBUtil.clearDeleteMemoSlugs()
  const memos = [...undoable, memo]
  undoable = memos
  snackbar.show({
    message: t('components.Memo.messages.deleted'),
    buttonText: t('components.Memo.messages.undo'),
    onButtonClick: () => void undoDelete(memos, t),
    onClose() {
      if (undoable === memos) undoable = []
    },
  })
  eventBus.emit('memo-deleted', memo)
  return true
}

async function undoDelete(memos: readonly MemoRecord[], t: Translate) {
  for (const memo of memos) {
    if (await DBUtil.restoreMemo(memo)) {
      if (memo.pin) await DBUtil.pinMemo(memo)
      eventBus.emit('memo-delete-undone', memo)
    } else useSnackbar().error(t('components.Memo.messages.undo_failed'))
  }
  eventBus.emit('memo-list-updated')
}
