/** What the toolbar of the focused node does. The walk hears of the results on the bus, as of anybody's. */
import { DBUtil, isLocalSlug, type MemoRecord } from '@web/data'
import { useSnackbar } from '@web/kit'
import { deleteMemos } from '@web/memo'
import { eventBus, eventTracker } from '@web/services'
import { openSheet } from '@web/shell/sheets'

export function nodeActions(t: (key: string) => string): Record<string, (memo: MemoRecord) => unknown> {
  return {
    async share(memo) {
      eventTracker.track('random_walk_share')
      eventTracker.track('starmap_share_view')
      eventBus.emit('openShare', (await DBUtil.getMemo(memo.slug)) ?? memo)
    },
    quote(memo) {
      eventTracker.track('random_walk_quote')
      // A link to it would lead nowhere once the service has given it its slug.
      if (isLocalSlug(memo.slug)) useSnackbar().error(t('components.Memo.messages.offline_memo_reject'))
      else openSheet('annotate', { memo, source: 'random-walk' })
    },
    async edit(shown) {
      eventTracker.track('random_walk_edit')
      // A walk shows memos as they were when it came to them.
      const memo = (await DBUtil.findMemo(shown.id, shown.slug)) ?? shown
      const edit = await (await import('@web/editor')).beginEdit(memo)
      if (edit) openSheet('annotate', { memo, edit, source: 'random-walk' })
    },
    async delete(memo) {
      if (await deleteMemos([memo], t)) eventTracker.track('random_walk_delete')
    },
  }
}
