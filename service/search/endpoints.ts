/*
 * Answers a question from an account's own memos as a stream of events, and suggests questions
 * built from its tags. A search is first read into keywords, tags and days, then told step by step
 * with a pause after each, and ends with the ids and relevance of the memos found. Both endpoints
 * sit behind the AI switch.
 */
import { tagsIn } from '@common/memos/tagRule'
import { fillText, type TextValues } from '@common/texts/define'
import serviceTexts from '@common/texts/searchService'
import { behindAiSwitch } from '../accounts/aiSwitch'
import { eventStream } from '../http/eventStream'
import type { AccountCall, Endpoints } from '../http/routes'
import { randomCharacters } from '../random'
import { pause } from '../simulation/ai'
import { countLiveMemos, newestMemos, textOf } from '../words'
import { readQuestion, searchMemos } from './searchMemos'

const STEP_MS = 700
const LONGEST_QUESTION = 2000
/** Questions are suggested about the tags that so many of the newest memos carry most. */
const RECENT_MEMOS = 500
const SUGGESTED_QUESTIONS = 9

const say = ({ language }: AccountCall, key: keyof typeof serviceTexts.texts, values: TextValues) =>
  fillText(serviceTexts.texts[key][language], values)

async function* answer(call: AccountCall) {
  const {
    backend,
    fields,
    session: { account },
  } = call
  const message = (type: string, content: unknown) => ({ data: { type, content } })
  yield message('uuid', randomCharacters(backend, 32, '0123456789abcdef'))

  // The cut comes before reading because `readQuestion` may look up a tag for each possible length
  // of a run behind "#".
  const question = readQuestion(backend, account, fields.text('query').slice(0, LONGEST_QUESTION))
  const { keywords, tags, days } = question
  // Parts that the question lacks become false or null and are filtered out. The count of memos
  // compared stays, so at least one step is told.
  const steps = [
    keywords.length > 0 && say(call, 'words', { words: keywords.join(', ') }),
    tags.length > 0 && say(call, 'tags', { tags: tags.map((tag) => `#${tag}`).join(' ') }),
    days && say(call, 'period', days),
    say(call, 'compared', { total: countLiveMemos(backend, account) }),
  ].filter(Boolean)
  // Searched before the first pause, so memos that change while the steps are told do not alter
  // the result.
  const found = searchMemos(backend, account, question)
  for (const step of steps) {
    yield message('progress', step)
    await pause({ backend, account }, STEP_MS)
  }
  yield message('progress', say(call, 'found', { total: found.length }))
  yield message(
    'reference',
    found.map(({ memo, relevance }) => ({ id: memo.slug, relevance })),
  )
  yield { data: { type: 'finish', content: '', stop: true } }
}

function suggestedQuestions(call: AccountCall) {
  const uses = new Map<string, number>()
  for (const { content } of newestMemos(call.backend, call.session.account, { limit: RECENT_MEMOS }))
    for (const tag of tagsIn(content)) uses.set(tag, (uses.get(tag) ?? 0) + 1)
  // The sort is stable: tags with equal counts keep the order in which the memos first brought
  // them up.
  return [...uses]
    .sort((a, b) => b[1] - a[1])
    .slice(0, SUGGESTED_QUESTIONS)
    .map(([tag]) => ({ content: say(call, 'question', { tag: textOf(tag) }) }))
}

export const searchEndpoints: Endpoints = {
  account: behindAiSwitch({
    'POST /api/v1/search': (call) => eventStream(answer(call)),
    'GET /api/v1/question': suggestedQuestions,
  }),
}
