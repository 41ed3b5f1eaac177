/**
 * Changes of all memos of a tag. There may be tens of thousands, so they are changed part by part, and whatever else is
 * written goes in between. What is still to do is stored with each part: should the page be closed meanwhile, the next
 * one goes on. A tag of few memos is done with the first part, in a single transaction.
 */
import { clamp } from '@common/numbers'
import { wait } from '@web/services/timers'
import type { DataContext } from '../context'
import type { LocalDatabase } from '../database'
import { changeMemos } from '../memos/storeMemos'
import { ownerOf } from '../owner'
import { isLive, type MemoRecord } from '../records'
import { formsOfTag } from './tagNames'

export interface TagWork {
  kind: 'rename' | 'remove' | 'delete'
  /** The tag as memos hold it. */
  name: string
  /** Its new name, for "rename". */
  rename?: string
  /** The last memo that was looked at, by its key. */
  after: number
  /** Who deletes means the memos that they were asked about, by their keys, and no others. */
  counted?: readonly number[]
}

export interface TagWorker {
  /** Changes these memos. Runs inside `changeMemos`, as `end` does. */
  change(context: DataContext, memos: MemoRecord[], work: TagWork): Promise<void>
  /** What is done to the tag itself, after its last memo. */
  end?(context: DataContext, work: TagWork): Promise<void>
  /** A part is stored. */
  tell?(context: DataContext, memos: readonly MemoRecord[]): void
}

const NOTE = 'tag-work'
const LOCK = 'kovra-tag-work'

/** Each part takes about this long, on slow machines too: who writes meanwhile waits for the end of one. */
const PART_MS = 200
const FIRST_PART = 200
const SMALLEST_PART = 100
const LARGEST_PART = 500

type Workers = Record<TagWork['kind'], TagWorker>

/** Does the work, after that which a closed page has left. Rejects when it could not be stored. */
export function doTagWork(context: DataContext, workers: Workers, work: TagWork): Promise<void> {
  return alone(context, async () => {
    await finishWhatIsLeft(context, workers)
    await doParts(context, workers, work)
  })
}

/** Goes on where a closed page has left off. */
export async function resumeTagWork(context: DataContext, workers: Workers): Promise<void> {
  if (await context.database.notes.get(NOTE)) await alone(context, () => finishWhatIsLeft(context, workers))
}

async function alone(context: DataContext, work: () => Promise<void>): Promise<void> {
  const { locks } = context.services.environment
  await (locks ? locks.hold(LOCK, work) : work())
}

async function finishWhatIsLeft(context: DataContext, workers: Workers): Promise<void> {
  const left = (await context.database.notes.get(NOTE))?.value as TagWork | undefined
  if (left) await doParts(context, workers, left)
}

async function doParts(context: DataContext, workers: Workers, work: TagWork): Promise<void> {
  const { database } = context
  const { memos, notes } = database
  const { change, end, tell } = workers[work.kind]
  const owner = await ownerOf(database)
  const { clock } = context.services.environment
  /** Those still to change, as far as they are known. */
  let waiting: number[] = []
  let size = FIRST_PART
  for (let isDone = false; !isDone;) {
    const start = clock.now()
    const part = await changeMemos(context, async () => {
      if ((await ownerOf(database)) !== owner) throw new Error('Another user signed in')
      // Also looked up towards the end: some may have been written meanwhile.
      const ids = waiting.length > size ? waiting : await idsOf(database, work)
      const last = ids[size - 1]
      const found = await memos.bulkGet(ids.slice(0, size))
      const live = found.filter((memo) => !!memo).filter(isLive)
      await change(context, live, work)
      const rest = ids.slice(size)
      if (rest.length) await notes.put({ key: NOTE, value: { ...work, after: last } })
      else {
        await end?.(context, work)
        await notes.delete(NOTE)
      }
      return { live, rest, after: last ?? work.after }
    })
    tell?.(context, part.live)
    waiting = part.rest
    work = { ...work, after: part.after }
    isDone = !waiting.length
    // A sync has many steps to take, each of which would wait for a whole part: half of the time is its own.
    const spent = clock.now() - start
    if (!isDone && spent > 0 && context.state.isSyncing) await wait(clock, spent)
    if (spent > 0) size = clamp(Math.round((size * PART_MS) / spent), SMALLEST_PART, LARGEST_PART)
  }
}

async function idsOf({ memos }: LocalDatabase, { name, after, counted }: TagWork): Promise<number[]> {
  const lists = await Promise.all(
    formsOfTag(name).map((form) => memos.where('tags').equals(form).primaryKeys()),
  )
  const isMeant = counted ? new Set(counted) : null
  const ids = lists.flat().filter((id) => id > after && (!isMeant || isMeant.has(id)))
  return [...new Set(ids)].sort((a, b) => a - b)
}
