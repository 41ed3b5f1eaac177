/*
 * Answers a question out of the user's memos: the newest ones, those that hold some words, or
 * those that the question links. Each way reads the notebook first, reports the look-up to the
 * reply, then writes a sentence and quotes the notes.
 */
import agentTexts from '@common/texts/serviceAgent'
import type { Notebook } from './notebook'
import type { Reply } from './reply'

const { search: texts } = agentTexts.texts

const SHOWN = 5

export function answerWithNewest(reply: Reply, notebook: Notebook, limit = SHOWN): void {
  const notes = notebook.newest(limit)
  reply.look('memo_search', { limit }, notes)
  reply.write(notes.length > 0 ? texts.newest : texts.noMemos)
  reply.quote(notes)
}

export function answerWithSearch(reply: Reply, notebook: Notebook, keywords: readonly string[]): void {
  const words = keywords.join(' ')
  const { notes, hasMore } = notebook.search(keywords)
  reply.remark(texts.looking, { words })
  reply.look('memo_search', { keywords: words }, notes)
  if (notes.length === 0) return reply.write(texts.nothing, { words })
  const shown = notes.slice(0, SHOWN)
  reply.look('memo_batch_get', { ids: shown.map(({ slug }) => slug) }, shown)
  // The search stops at a fixed number, and memos without text drop out afterwards. With 200 found
  // and 3 of them empty, this says "197+".
  const count = hasMore ? `${notes.length}+` : notes.length
  reply.write(notes.length > shown.length ? texts.foundMore : texts.found, {
    words,
    count,
    shown: shown.length,
  })
  reply.quote(shown)
}

/** For a question that links memos. */
export function answerWithReferences(reply: Reply, notebook: Notebook, slugs: readonly string[]): void {
  const notes = notebook.bySlugs(slugs)
  reply.look('memo_batch_get', { ids: slugs }, notes)
  // Deleted memos are missing from `notes`, so this is reached only when none of the links leads
  // anywhere.
  if (!notes[0]) return reply.write(texts.referenceGone)
  reply.write(texts.referenced)
  reply.quote(notes)
  // Only the first memo's neighbours are sought. Those that the question links are quoted already
  // and are taken out after the limit, so fewer than five may remain.
  const neighbours = notebook.neighbours(notes[0], SHOWN).filter(({ slug }) => !slugs.includes(slug))
  reply.look('memo_recommended', { id: notes[0].slug }, neighbours)
  if (neighbours.length > 0) reply.write(texts.neighbours)
  reply.quote(neighbours)
}
