/**
 * The order in which changes are sent. What somebody has just written goes first, whatever else waits: a tag may have
 * been renamed in twenty thousand memos, or pictures may be on their way for minutes.
 */
import type { LocalDatabase } from '../database'
import { isLocal, type MemoAction, type MemoActionKind } from '../records'

/** A change that waits, as far as its place in the order goes. The rest is read when its turn comes. */
export type Waiting = Pick<MemoAction, 'slug'> & { id: number }

export enum Turn {
  /** New and changed texts. */
  Texts,
  /** All else that people do to one memo. */
  Own,
  /** Texts whose pictures have to go first. */
  WithFiles,
  /** Each is one of a change of many memos. */
  OfMany,
  /** The same for new memos: an import brings thousands. */
  NewOfMany,
}

/** Within a turn, changes of one memo that depend on each other follow by their kind. */
const KINDS: readonly MemoActionKind[] = [
  'force_delete',
  'delete',
  'create',
  'edit_created_at',
  'edit',
  'restore',
  'pin',
  'unpin',
]

/** Rows hold whole texts: so many are read without holding up the page. */
const READ_AT_ONCE = 500

export interface Step {
  turn: Turn
  kind: MemoActionKind
  changes: Waiting[]
}

export class PushQueue {
  readonly #database: LocalDatabase
  readonly #waiting = new Map<string, Waiting[]>()
  #lastRead = 0
  /** How many changes it has found. */
  size = 0

  constructor(database: LocalDatabase) {
    this.#database = database
  }

  /** Takes in what was queued since the last call. */
  async readNews(): Promise<void> {
    for (let isAll = false; !isAll;) {
      const rows = await this.#database.memo_actions
        .where('id')
        .above(this.#lastRead)
        .limit(READ_AT_ONCE)
        .toArray()
      // The latest texts go first: they are taken from the end.
      for (const row of rows)
        this.add({ turn: turnOf(row), kind: row.action, changes: [{ id: row.id!, slug: row.slug }] })
      this.size += rows.length
      this.#lastRead = rows.at(-1)?.id ?? this.#lastRead
      isAll = rows.length < READ_AT_ONCE
    }
  }

  add({ turn, kind, changes }: Step): void {
    const name = `${turn} ${kind}`
    const waiting = this.#waiting.get(name)
    if (waiting) waiting.push(...changes)
    else this.#waiting.set(name, [...changes])
  }

  /** Takes out what is sent next, if that has its turn by now. `mostOf` says how many changes go together. */
  next(last: Turn, mostOf: (turn: Turn, kind: MemoActionKind) => number): Step | null {
    for (let turn = Turn.Texts; turn <= last; turn++)
      for (const kind of KINDS) {
        const waiting = this.#waiting.get(`${turn} ${kind}`)
        if (!waiting?.length) continue
        const most = Math.min(mostOf(turn, kind), waiting.length)
        const start = turn === Turn.Texts ? waiting.length - most : 0
        return { turn, kind, changes: waiting.splice(start, most) }
      }
    return null
  }

  drop(kind: MemoActionKind): void {
    for (const name of this.#waiting.keys()) if (name.endsWith(` ${kind}`)) this.#waiting.delete(name)
  }
}

function turnOf({ action, is_of_many, awaits_files, sent_at }: MemoAction): Turn {
  if (is_of_many) return action === 'create' ? Turn.NewOfMany : Turn.OfMany
  if (awaits_files) return Turn.WithFiles
  // One that may have arrived waits for the pull, which knows.
  const isNew = action === 'create' && !sent_at
  return isNew || action === 'edit' ? Turn.Texts : Turn.Own
}

/** Those of the memos that have attachments which are not uploaded yet. Reads none of these: they are large. */
export async function slugsWithUploads(
  { files }: LocalDatabase,
  slugs: readonly string[],
): Promise<Set<string>> {
  const [newest] = await files.orderBy('id').reverse().limit(1).primaryKeys()
  if (newest === undefined || !isLocal(newest)) return new Set()
  const ids = await Promise.all(slugs.map((slug) => files.where('parent_slug').equals(slug).primaryKeys()))
  return new Set(slugs.filter((_, index) => ids[index]!.some(isLocal)))
}
