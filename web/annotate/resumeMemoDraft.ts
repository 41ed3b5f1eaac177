/** Leads to an unfinished memo, an edit of one, or a note about one. */
import { nextTick } from 'vue'
import { DBUtil, type MemoRecord } from '@web/data'
import { editOfMemo, isInOwnWindow, showEditorOf } from '@web/editor'
import { host } from '@web/services'
import { showMemos } from '@web/shell/home'
import { pageRouter } from '@web/shell/router/pageRouter'
import { closeAllSheets, openSheet } from '@web/shell/sheets'
import { useMemoListStore } from '@web/store'

const NEW_MEMO = 'draft:new'

/** The editor above the list of memos. */
async function resumeNewMemo() {
  closeAllSheets()
  useMemoListStore().SetMultiSelect(false)
  // The focus goes back to where it was when the question closes.
  await nextTick()
  if (!(await showEditorOf(NEW_MEMO))) showMemos()
}

/** The memo may have been erased on another device since. */
const memoOf = async (slug: string): Promise<MemoRecord> =>
  (await DBUtil.findMemo(null, slug)) ??
  ({ slug, content: '', files: [] } as Partial<MemoRecord> as MemoRecord)

async function resumeAboutMemo(place: string) {
  const [, kind, slug = ''] = place.split(':')
  const key = `draft:${kind}:${slug}`
  if (await showEditorOf(key)) return
  const memo = await memoOf(slug)
  // The memo is pinned to the desktop, and comes before the other windows.
  if (await isInOwnWindow(key)) return host.send('pin-memo-to-desk', { slug: memo.slug })
  openSheet('annotate', { memo, edit: kind === 'edit' ? editOfMemo(memo) : undefined })
}

/** The quick note has a window of its own. */
const resumeQuickNote = () =>
  host.kind === 'desktop' ? host.request('editor:detach-draft', {}) : pageRouter().push({ name: 'tray' })

export function resumeMemoDraft(key: string): unknown {
  if (key.startsWith('tray_')) return resumeQuickNote()
  return key.startsWith(NEW_MEMO) ? resumeNewMemo() : resumeAboutMemo(key)
}
