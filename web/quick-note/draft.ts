import { DBUtil } from '@web/data'
import { plainTextOf } from '@web/services/text'
import { pageStorage } from '@web/store'

export const DRAFT_KEY = 'tray_draft:new'

/**
 * Local storage reaches the disk half a second late, a memo at once. When the client is killed right after a note
 * was stored, its draft is still there at the next start, perhaps without its last words: it must not become a part
 * of the next note.
 */
export async function forgetStoredDraft(): Promise<void> {
  const draft = plainTextOf(pageStorage.get(DRAFT_KEY) ?? '')
  if (!draft) return
  try {
    const { memos } = await DBUtil.getNewMemoList()
    if (memos.some(({ content }) => plainTextOf(content).startsWith(draft))) pageStorage.remove(DRAFT_KEY)
  } catch (error) {
    console.warn('The draft could not be compared with the memos', error)
  }
}
