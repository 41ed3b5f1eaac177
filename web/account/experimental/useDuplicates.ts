import { ref, shallowRef } from 'vue'
import { DBUtil, type MemoRecord } from '@web/data'
import { snackbarService } from '@web/kit'
import { eventBus } from '@web/services'
import { translate } from '@web/shell/i18n'

const say = (key: string, count = 0) =>
  translate(`components.sheetPages.preferences.duplicates.${key}`, { count })

/** Finds memos that repeat an earlier one of the same moment, and moves them to the recycle bin. */
export function useDuplicates(onDone: () => void) {
  const duplicatedMemos = shallowRef<MemoRecord[]>([])
  const isBusy = ref(false)

  const whileBusy = (failure: string, work: () => Promise<unknown>) => async () => {
    isBusy.value = true
    try {
      await work()
    } catch (error) {
      console.error('Error removing duplicated memos:', error)
      snackbarService.error(say(failure))
    }
    isBusy.value = false
  }

  async function find() {
    duplicatedMemos.value = await DBUtil.getDuplicatedMemos(true)
    if (duplicatedMemos.value.length === 0) snackbarService.info(say('none'))
  }

  async function remove() {
    const shown = new Set(duplicatedMemos.value.map(({ id }) => id))
    duplicatedMemos.value = []
    // While the question stood, a sync may have changed a copy or deleted the one that was to stay.
    const memos = (await DBUtil.getDuplicatedMemos(true)).filter(({ id }) => shown.has(id))
    if (memos.length === 0) return snackbarService.info(say('none'))
    let count = 0
    for (const memo of memos) if (await DBUtil.deleteMemo(memo)) count++
    // Undoing the deletion of a tag must not bring these back.
    await DBUtil.clearDeleteMemoSlugs()
    eventBus.emit('load-memos')
    if (count < memos.length) return snackbarService.error(say(count ? 'partly' : 'failed', count))

    snackbarService.info(say('syncing', count), { duration: 0 })
    const result = await DBUtil.syncWithPromise(true).catch(() => null)
    if (result?.success && !(await DBUtil.hasUnsyncedWork())) snackbarService.success(say('done'))
    else snackbarService.info(say('notSynced', count))
    onDone()
  }

  return {
    duplicatedMemos,
    isBusy,
    findDuplicates: whileBusy('notRead', find),
    deleteDuplicates: whileBusy('failed', remove),
  }
}
