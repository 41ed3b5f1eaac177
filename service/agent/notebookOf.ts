import { tagsIn } from '@common/memos/tagRule'
import type { Backend } from '../backend'
import { findMemo, type StoredMemo } from '../memos/memoStore'
import type { ZoneClock } from '../time'
import { countLiveMemos, newestMemos, rankMemos, similarMemos, textOf } from '../words'
import type { Note, Notebook } from './rules/notebook'

/** Beyond this many, an answer says "at least". */
const MOST_COUNTED = 200
/** Memos without text are passed over, so a few more are read than are wanted. */
const SPARE = 20

export function notebookOf(backend: Backend, account: number, clock: ZoneClock): Notebook {
  const { database } = backend
  const notesOf = (memos: readonly StoredMemo[], limit = memos.length): Note[] =>
    memos
      .map(({ slug, content, created_at }) => ({
        slug,
        text: textOf(content),
        tags: tagsIn(content).map(textOf),
        written: clock.textOf(created_at).slice(0, 16),
      }))
      .filter(({ text }) => text)
      .slice(0, limit)
  const liveMemo = (slug: string) => {
    const memo = findMemo(backend, account, slug)
    return memo && !memo.deleted_at ? [memo] : []
  }

  return {
    count: () => countLiveMemos(backend, account),
    newest: (limit) => notesOf(newestMemos(backend, account, { limit: limit + SPARE }), limit),
    search(words) {
      const found = rankMemos(backend, account, words.join(' '), { limit: MOST_COUNTED })
      return { notes: notesOf(found.map(({ memo }) => memo)), hasMore: found.length === MOST_COUNTED }
    },
    bySlugs: (slugs) => notesOf(slugs.flatMap(liveMemo)),
    neighbours: ({ slug }, limit) =>
      notesOf(liveMemo(slug).flatMap((own) => similarMemos(backend, own, { limit }).map(({ memo }) => memo))),
    random: (limit) =>
      notesOf(
        database.all<StoredMemo>(
          `SELECT * FROM memos WHERE id IN
             (SELECT id FROM memos WHERE account = ? AND deleted_at = 0 ORDER BY random() LIMIT ?)
           ORDER BY random()`,
          [account, limit + SPARE],
        ),
        limit,
      ),
    onThisDay(limit) {
      const today = clock.textOf(backend.now())
      // A day earlier and later in UTC covers every zone; the user's own clock then decides. Both are days of the
      // memo's year: only one of the two years may have a 29 February.
      const near = database.all<StoredMemo>(
        `SELECT * FROM memos WHERE id IN
           (SELECT id FROM memos WHERE account = ? AND deleted_at = 0
              AND ? IN (strftime('%m-%d', created_at, 'unixepoch', '-1 day'),
                        strftime('%m-%d', created_at, 'unixepoch'),
                        strftime('%m-%d', created_at, 'unixepoch', '+1 day')))
         ORDER BY created_at DESC`,
        [account, today.slice(5, 10)],
      )
      const isAnniversary = ({ written }: Note) =>
        written.slice(5, 10) === today.slice(5, 10) && written.slice(0, 4) < today.slice(0, 4)
      return notesOf(near).filter(isAnniversary).slice(0, limit)
    },
  }
}
