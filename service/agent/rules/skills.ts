/** The built-in skills. Each has a simple rule that shows the user their own memos. */
import agentTexts from '@common/texts/serviceAgent'
import { keywordsOf } from '../../words'
import { answerWithNewest, answerWithSearch } from './lookUp'
import type { Note, Notebook } from './notebook'
import type { Reply } from './reply'

const { skill: texts, search } = agentTexts.texts

export interface Skill {
  id: string
  /** The words that start it. */
  phrase: string
  /**
   * Gets the whole question, though only `bookMatch` reads it.
   */
  answer(reply: Reply, notebook: Notebook, question: string): void
}

const RECENT = 50
/**
 * Compared with the trimmed title in `bookMatch`, so a question sent with this text still between
 * 《 and 》 is answered by asking for the book.
 */
const BOOK_PLACEHOLDER = '填写你想读的书名'

/**
 * Records the lookup even when it finds nothing, and then writes the "no memos" text itself. A
 * caller that gets undefined must just return, or the user is told twice.
 */
function pickOne(reply: Reply, notebook: Notebook): Note | undefined {
  const notes = notebook.random(1)
  reply.look('get_daily_review', {}, notes)
  if (notes.length === 0) reply.write(search.noMemos)
  return notes[0]
}

function replay(reply: Reply, notebook: Notebook) {
  const note = pickOne(reply, notebook)
  if (!note) return
  const others = notebook.neighbours(note, 1)
  reply.look('memo_recommended', { id: note.slug }, others)
  reply.write(others.length > 0 ? texts.pair : texts.single)
  // Puts the pair in order of `written`, compared as text, so the drawn memo may come second.
  reply.quote([note, ...others].sort((a, b) => a.written.localeCompare(b.written)))
  reply.write(others.length > 0 ? texts.pairQuestion : texts.singleQuestion)
}

/**
 * Takes the closing question and returns the `answer` for a skill, so two entries in `SKILLS`
 * share one flow.
 */
const askAboutOne =
  (question: typeof texts.dream | typeof texts.extend) => (reply: Reply, notebook: Notebook) => {
    const note = pickOne(reply, notebook)
    if (!note) return
    reply.write(texts.single)
    reply.quote([note])
    reply.write(question)
  }

function onThisDay(reply: Reply, notebook: Notebook) {
  const notes = notebook.onThisDay(5)
  reply.look('memo_search', {}, notes)
  reply.write(notes.length > 0 ? texts.onThisDay : texts.notOnThisDay)
  // Needs no check for an empty list, as `quote` then adds no paragraph.
  reply.quote(notes)
  answerWithNewest(reply, notebook, 2)
}

/** The recent memo that is most like one sentence. */
function motivation(reply: Reply, notebook: Notebook) {
  const notes = notebook.newest(10)
  reply.look('memo_search', {}, notes)
  // Counts in string length: a text of 35 is 5 away and beats one of 60, which is 20 away.
  const distance = ({ text }: Note) => Math.abs(text.length - 40)
  reply.write(notes.length > 0 ? texts.motivation : search.noMemos)
  reply.quote(notes.toSorted((a, b) => distance(a) - distance(b)).slice(0, 1))
}

/**
 * On a tie the value seen first wins, since the map keeps insertion order and the sort is stable:
 * 09, 21, 21, 09 gives 09 with a count of 2. An empty list gives undefined.
 */
function mostCommon(values: readonly string[]): { value: string; count: number } | undefined {
  const counts = new Map<string, number>()
  for (const value of values) counts.set(value, (counts.get(value) ?? 0) + 1)
  return Array.from(counts, ([value, count]) => ({ value, count })).sort((a, b) => b.count - a.count)[0]
}

function behaviour(reply: Reply, notebook: Notebook) {
  const notes = notebook.newest(RECENT)
  reply.look('memo_search', {}, notes)
  // Characters 11 and 12 of `written` are the hour; "09" is later written as 9.
  const hour = mostCommon(notes.map(({ written }) => written.slice(11, 13)))
  if (!hour) return reply.write(search.noMemos)
  reply.write(texts.habitHour, { total: notes.length, count: hour.count, hour: Number(hour.value) })
  const tag = mostCommon(notes.flatMap(({ tags }) => tags))
  // A tag used once is no habit, so the answer then ends with the hour.
  if (!tag || tag.count < 2) return
  reply.write(texts.habitTag, { tag: tag.value, count: tag.count })
  reply.quote(notes.filter(({ tags }) => tags.includes(tag.value)).slice(0, 3))
}

function bookMatch(reply: Reply, notebook: Notebook, question: string) {
  // Takes the first title only: "《A》和《B》" gives A. Without a closing 》 nothing matches.
  const title = /^[^《]*《([^》]*)》/.exec(question)?.[1]?.trim()
  if (!title || title === BOOK_PLACEHOLDER) return reply.write(texts.whichBook)
  const keywords = keywordsOf(title)
  // A title that yields no keywords is searched for as a whole.
  answerWithSearch(reply, notebook, keywords.length > 0 ? keywords : [title])
}

function curate(reply: Reply, notebook: Notebook) {
  const notes = notebook.random(3)
  reply.look('get_daily_review', {}, notes)
  reply.write(notes.length > 0 ? texts.curate : search.noMemos)
  reply.quote(notes)
}

export const SKILLS: readonly Skill[] = [
  { id: 'kovra-replay', phrase: '昨日回声', answer: replay },
  { id: 'kovra-dreaming', phrase: '昨天的梦', answer: askAboutOne(texts.dream) },
  { id: 'kovra-on-this-day', phrase: '那年今日', answer: onThisDay },
  { id: 'kovra-knowledge-extend', phrase: '每日新知', answer: askAboutOne(texts.extend) },
  { id: 'kovra-motivation', phrase: '幸福灵药', answer: motivation },
  { id: 'kovra-behavior-insight', phrase: '行为洞察', answer: behaviour },
  { id: 'kovra-book-match', phrase: '书镜', answer: bookMatch },
  { id: 'kovra-curate', phrase: '给我推荐点东西', answer: curate },
]

/**
 * The phrase may stand anywhere in the text. If several occur, the order of `SKILLS` decides, not
 * their place in the text.
 */
export const skillNamedIn = (text: string): Skill | undefined =>
  SKILLS.find(({ phrase }) => text.includes(phrase))

export function useSkill(skill: Skill, reply: Reply, notebook: Notebook, question: string): void {
  // Comes before the answer, so that this step stands ahead of the lookups the skill records.
  reply.call('skill_load', { skill: skill.id }, { success: true })
  skill.answer(reply, notebook, question)
}
