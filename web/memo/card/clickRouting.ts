/** Leads clicks on a memo's text to where its tags, links and figure references point. */
import { DBUtil, isLive, isLocalSlug, type MemoRecord } from '@web/data'
import { useSnackbar } from '@web/kit'
import { openLink } from '@web/services'
import { useRootStore } from '@web/store'
import { closestImageRef, imageRefSeq } from '@web/content/text/imageRefs'
import { tagPathOf } from '@web/content/text/tagChips'
import type { ThreadView } from './memoCard'
import type { Translate } from './times'

interface CardOfClicks {
  t: Translate
  /** Nothing in the text leads anywhere, as in the recycle bin. */
  isInert: () => boolean
  openImageRef: (seq: number) => void
  openThread: (memo: Pick<MemoRecord, 'slug'>, view: ThreadView) => void
  onTag: (path: string) => void
}

/** On the text itself: it leads nowhere, and has selected nothing. */
export const isPlainClick = ({ target }: Event): boolean =>
  !(target as Element).closest('a, button, input, label, .tag, .kovra-img-ref, .files') &&
  !String(getSelection())

export function useClickRouting({ t, isInert, openImageRef, openThread, onTag }: CardOfClicks) {
  /** Opens the sidebar's rows down to the tag, and shows its memos. */
  function handleTagClick(path: string) {
    const root = useRootStore()
    const parts = path.split('/')
    for (let length = 1; length < parts.length; length++) {
      const parent = parts.slice(0, length).join('/')
      if (!root.expandedTagValues.includes(parent)) root.addExpandedTagValue(parent)
    }
    onTag(path)
  }

  async function openMemo(slug: string) {
    // Links written before the first sync hold the memo's slug of then.
    const memo = (await DBUtil.getMemoBySlug(slug)) ?? (await DBUtil.getMemoByFakeSlug(slug))
    // One that is not here yet is fetched by the view that opens.
    if (memo ? isLive(memo) : !isLocalSlug(slug)) openThread(memo ?? { slug }, 'quoted')
    else useSnackbar().show(t('components.Memo.messages.memo_deleted'))
  }

  async function memoClicked(event: Event) {
    const target = event.target as Element
    const link = target.closest<HTMLElement>('.memo-text a')
    if (link) event.preventDefault()
    if (isInert()) return

    const reference = closestImageRef(target)
    const chip = target.closest<HTMLElement>('.memo-text .tag')
    const slug = link?.getAttribute('slug')
    const address = link?.getAttribute('href')
    if (reference) openImageRef(imageRefSeq(reference))
    else if (chip) handleTagClick(tagPathOf(chip))
    else if (slug) await openMemo(slug)
    else if (address) openLink(address)
  }

  /** Links answer Enter by themselves; tags and figure references are none. The card decides what a click does. */
  function onKey(event: KeyboardEvent) {
    const target = event.target as HTMLElement
    if (!target.matches('.tag, .kovra-img-ref')) return
    event.preventDefault()
    target.click()
  }

  return { memoClicked, onKey }
}
