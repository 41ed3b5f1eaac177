/**
 * Which live memos hold a word or carry a tag. `memoStore.ts` keeps it current, in the transaction of each write.
 *
 * SQLite's full-text table does the storing, but not the reading of words: it is given ready terms. Each begins
 * with its account, so that nobody's search reads through another's memos or is weighed by them.
 */
import { textOf } from '@common/memos/markup'
import { tagsIn } from '@common/memos/tagRule'
import type { Backend } from '../backend'
import type { Database } from '../storage/database'
import { wordsOf } from './words'

const wordTerm = (account: number, word: string) => `${account}w${word}`
/** A tag may hold any sign, a term only letters and digits. */
const tagTerm = (account: number, path: string) =>
  `${account}t${Buffer.from(path.toLowerCase()).toString('hex')}`

/** The words of a thick book. Nobody is answered while a longer text is read. */
const MOST_READ = 2_000_000

export function indexMemo(database: Database, memo: { id: number; account: number; content: string }): void {
  const { id, account, content } = memo
  let terms = ''
  for (const word of wordsOf(textOf(content.slice(0, MOST_READ)))) terms += ` ${wordTerm(account, word)}`
  for (const path of tagsIn(content)) terms += ` ${tagTerm(account, textOf(path))}`
  database.run('INSERT INTO memo_words (rowid, terms) VALUES (?, ?)', [id, terms])
}

export function unindexMemo(database: Database, id: number): void {
  database.run('DELETE FROM memo_words WHERE rowid = ?', id)
}

function idsWith({ database }: Backend, term: string): number[] {
  const { ids } = database.get<{ ids: string }>(
    'SELECT json_group_array(rowid) AS ids FROM memo_words WHERE memo_words MATCH ?',
    `"${term}"`,
  )!
  return JSON.parse(ids) as number[]
}

/** The ids of the live memos that hold a word of `wordsOf`. */
export const memosWithWord = (backend: Backend, account: number, word: string): number[] =>
  idsWith(backend, wordTerm(account, word))

/** The ids of the live memos that carry a tag or one below it. The path as it reads ("R&D"), in any letter case. */
export const memosWithTag = (backend: Backend, account: number, path: string): number[] =>
  idsWith(backend, tagTerm(account, path))

/** How many live memos hold each of these words of `wordsOf`. */
export function documentFrequencies(
  { database }: Backend,
  account: number,
  words: Iterable<string>,
): Map<string, number> {
  const countOf = (word: string) =>
    database.get<{ doc: number }>('SELECT doc FROM memo_word_counts WHERE term = ?', wordTerm(account, word))
  return new Map(Array.from(words, (word) => [word, countOf(word)?.doc ?? 0]))
}

export const countLiveMemos = ({ database }: Backend, account: number): number =>
  database.get<{ live: number }>(
    'SELECT count(*) AS live FROM memos WHERE account = ? AND deleted_at = 0',
    account,
  )!.live

/** What a word weighs that `frequency` of `total` memos hold: the rarer, the more. */
export const rarity = (frequency: number, total: number): number =>
  Math.log(1 + total / Math.max(1, frequency))
