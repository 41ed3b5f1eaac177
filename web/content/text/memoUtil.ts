/**
 * Turns stored memo markup into what a page shows: `v-html="MemoUtil.renderMemoContent(memo.content)"`.
 *
 * Tags are spans of class "tag", links to memos anchors of class "inner_memo_link" with the attribute `slug`,
 * other addresses anchors of class "blank_memo_link", search hits labels of class "highlight". Nothing in it
 * acts by itself: whoever shows it handles the clicks.
 */
import { IMAGE_REF_CLASS } from '@common/memos/imageRefs'
import { withoutMarkup } from '@common/memos/markup'
import { beginningOfEndless } from './endlessText'
import { harmlessMarkup, sealMarkup } from './harmlessMarkup'
import { highlightKeywords, wordsOf } from './highlight'
import { normalizeImageRefs } from './imageRefs'
import { linkAddresses } from './links'
import { normalizeLists } from './lists'
import { parseOutOfSight } from './sanitize'
import { drawTags } from './tagChips'
import { dropSpaceBetweenLines, joinSourceLines } from './whiteSpace'

interface Shown {
  searchText: string
  mediaCount: number
  markup: string
}

/**
 * What was lately shown, by the stored markup: a list that scrolls back, or draws its cards anew, prepares
 * nothing twice. The memo shown longest ago leaves first.
 */
const shown = new Map<string, Shown>()
const MOST_SHOWN = 1000

function renderMemoContent<Content extends string | null | undefined>(
  content: Content,
  searchText = '',
  /** Pictures and videos of the memo, which figure references count. Without them, references are text. */
  mediaCount = 0,
): Content | string {
  if (!content) return content
  const known = shown.get(content)
  const isSame = known?.searchText === searchText && known.mediaCount === mediaCount
  const markup = isSame ? known.markup : prepare(content, searchText, mediaCount)
  shown.delete(content)
  shown.set(content, { searchText, mediaCount, markup })
  if (shown.size > MOST_SHOWN) shown.delete(shown.keys().next().value!)
  return markup
}

function prepare(content: string, searchText: string, mediaCount: number): string {
  const endless = beginningOfEndless(content)
  if (endless) return endless
  const root = parseOutOfSight(harmlessMarkup(content))
  if (/\n|>\s+</.test(content)) {
    dropSpaceBetweenLines(root)
    joinSourceLines(root)
  }
  linkAddresses(root)
  if (content.includes('#')) drawTags(root)
  const words = wordsOf(searchText)
  if (words.length) highlightKeywords(root, words)
  if (/<[ou]l[\s>]/i.test(content)) normalizeLists(root)
  if (content.includes(IMAGE_REF_CLASS)) normalizeImageRefs(root, mediaCount)
  // The last step: whatever those before made of it, this is safe.
  return sealMarkup(root.innerHTML)
}

/** The length of the text without its markup. */
const getMemoWordCount = (content: string | null | undefined): number => withoutMarkup(content ?? '').length

export const MemoUtil = { renderMemoContent, getMemoWordCount }
