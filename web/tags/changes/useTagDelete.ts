import { ref } from 'vue'
import { DBUtil } from '@web/data'
import { messageBoxConfirm, useSnackbar } from '@web/kit'
import { eventTracker } from '@web/services'
import { showMemos } from '@web/shell/home'
import { translate } from '@web/shell/i18n'
import { useRootStore } from '@web/store'
import { tellWhile, whenSyncRests } from './longWork'

const UNDO_MS = 5000
/** Deleting thousands takes most of a minute, and whoever waited for it may be looking elsewhere. */
const MANY_MEMOS = 500
const UNDO_MANY_MS = 30_000

/** Deletes tags, and asks first. Each view that offers it deletes one tag at a time. */
export function useTagDelete() {
  const isDeleting = ref(false)

  async function deleteAfter(
    question: string,
    words: { title: string; confirm: string },
    remove: () => Promise<boolean>,
  ): Promise<boolean> {
    const isAgreed = await messageBoxConfirm(question, {
      type: 'danger',
      title: translate(words.title),
      confirmButtonText: translate(words.confirm),
      cancelButtonText: translate('components.TagTree.delete_tag_messages.cancel'),
      confirmClass: 'delete-confirm-button',
    })
    if (!isAgreed || isDeleting.value) return false
    isDeleting.value = true
    const isDone = await tellWhile(
      translate('components.TagTree.delete_tag_messages.deleting'),
      whenSyncRests().then((isResting) => isResting && remove()),
    ).finally(() => (isDeleting.value = false))
    if (!isDone) {
      const reason = DBUtil.isPulling ? 'error_syncing' : 'error'
      useSnackbar().error(translate(`components.TagTree.delete_tag_messages.${reason}`))
      return false
    }
    eventTracker.track('left_nav_tag_delete')
    leaveTag()
    return true
  }

  /** Moves the memos of a tag, and of those below it, to the recycle bin. */
  async function deleteTagAndMemos(path: string): Promise<void> {
    if (isDeleting.value) return
    const counted = await DBUtil.getMemoIds({ tag: path })
    const isDone = await deleteAfter(
      translate('components.TagTree.delete_tag_messages.text', { tag: path, count: counted.length }),
      {
        title: 'components.TagTree.delete_tag_messages.title',
        confirm: 'components.TagTree.delete_tag_messages.confirm',
      },
      async () => {
        await DBUtil.clearDeleteMemoSlugs()
        return DBUtil.deleteMemosOfTag(path, counted)
      },
    )
    if (isDone)
      useSnackbar().show({
        message: translate('components.Memo.messages.deleted'),
        buttonText: translate('components.TagTree.delete_tag_messages.undo'),
        duration: counted.length < MANY_MEMOS ? UNDO_MS : UNDO_MANY_MS,
        onButtonClick: () => void undoDeletion(),
        // Not before: each memo that the service has deleted takes a request of its own to restore.
        onClose: () => void DBUtil.sync(),
      })
  }

  /** Takes a tag out of its memos, which stay. So do the tags below it. */
  async function deleteTagOnly(path: string): Promise<void> {
    if (isDeleting.value) return
    const isDone = await deleteAfter(
      translate('components.TagTree.delete_tag_only_messages.text', { tag: path }),
      {
        title: 'components.TagTree.delete_tag_messages.title1',
        confirm: 'components.TagTree.only_delete_tag_messages.confirm',
      },
      () => DBUtil.deleteMemosOnlyTag(path),
    )
    if (isDone) useSnackbar().success(translate('components.TagTree.delete_tag_only_messages.success'))
  }

  return { isDeleting, deleteTagAndMemos, deleteTagOnly }
}

async function undoDeletion(): Promise<void> {
  if (!(await DBUtil.undoDeleteMemo()))
    useSnackbar().error(translate('components.TagTree.delete_tag_messages.error'))
}

/** The memos of the chosen tag may be gone: back to all memos. */
function leaveTag(): void {
  if (useRootStore().chosenTag) showMemos()
}
