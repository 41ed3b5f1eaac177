import { getTz } from '@common/dates'
import type { TagInfo } from '../records'
import { readCursor, rewound, TAG_CURSOR, type Cursor } from './cursors'
import { listOf, PAGE_SIZE } from './pullMemos'
import { hasWaitingChange, replaceTag } from './pushTags'
import { renamerOf } from '../tags/renamedTags'
import { tagFromService } from './serverRecords'
import type { SyncRun } from './syncRun'

/** Brings the icons, pins and orders of tags that changed on the service since the last pull. */
export async function pullTags(run: SyncRun): Promise<void> {
  const { context } = run
  const { ApiClient, environment } = context.services
  const reached = await readCursor(context, TAG_CURSOR)
  const renamer = await renamerOf(context)
  let isComplete = true
  for (let { time, last } = rewound(context, reached); ;) {
    const now = environment.clock.now()
    const answer = await run.request('v1', (options) =>
      ApiClient.get(
        '/tag/updated/',
        {
          limit: PAGE_SIZE,
          latest_updated_at: String(time),
          ...(last === null ? {} : { latest_id: last }),
          tz: getTz(now),
          renamer,
        },
        options,
      ),
    )
    // Memos matter more than icons: the push goes on without.
    if (answer.kind === 'refused') return
    const page = listOf(answer)
    const tags = page.map((entry) => tagFromService(entry, now)).filter((tag) => tag !== null)
    const end = tags.at(-1)
    if (end) ({ updated_at_long: time = time, id: last } = end)
    const cursor = { time: Math.max(time, reached.time), last }
    isComplete = await storePulledTags(run, tags, isComplete ? cursor : null)
    if (page.length < PAGE_SIZE || !end) return
  }
}

/**
 * Stores all but those whose changes here have yet to be sent. The next pull looks at these again: the cursor moves, and
 * the answer is true, only where nothing was left out.
 */
async function storePulledTags(
  run: SyncRun,
  tags: readonly TagInfo[],
  cursor: Cursor | null,
): Promise<boolean> {
  const { context } = run
  const { tagInfos, tag_actions, notes } = context.database
  return run.change(async () => {
    let isComplete = cursor !== null
    let actions = await tag_actions.toArray()
    for (const tag of tags) {
      const renames = actions.filter(({ action }) => action === 'rename')
      const stored = await tagInfos.get(tag.id)
      if (hasWaitingChange(actions, tag.name) || (stored && hasWaitingChange(renames, stored.name))) {
        isComplete = false
        continue
      }
      if (JSON.stringify(stored) === JSON.stringify(tag)) continue
      await replaceTag(context, tag)
      run.tagUpdated++
      // What else was done to a tag here follows a name that it got elsewhere.
      if (actions.length) actions = await tag_actions.toArray()
    }
    if (isComplete) await notes.put({ key: TAG_CURSOR, value: cursor })
    return isComplete
  })
}
