import { getTz } from '@common/dates'
import type { TagInfo } from '../records'
import { readCursor, rewound, TAG_CURSOR, type Cursor } from './cursors'
import { listOf, PAGE_SIZE } from './pullMemos'
import { hasWaitingChange, replaceTag } from './pushTags'
import { tagFromService } from './serverRecords'
import type { SyncRun } from './syncRun'

/** Brings the icons, pins and orders of tags that changed on the service since the last pull. */
export async function pullTags(run: SyncRun): Promise<void> {
  const { context } = run
  const { ApiClient, environment } = context.services
  const reached = await readCursor(context, TAG_CURSOR)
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
    await storePulledTags(run, tags, { time: Math.max(time, reached.time), last })
    if (page.length < PAGE_SIZE || !end) return
  }
}

async function storePulledTags(run: SyncRun, tags: readonly TagInfo[], cursor: Cursor): Promise<void> {
  const { context } = run
  const { tagInfos, tag_actions, notes } = context.database
  await run.change(async () => {
    const actions = await tag_actions.toArray()
    // What else was done to a tag here follows a name that it got elsewhere.
    const renames = actions.filter(({ action }) => action === 'rename')
    for (const tag of tags) {
      const stored = await tagInfos.get(tag.id)
      if (hasWaitingChange(actions, tag.name) || (stored && hasWaitingChange(renames, stored.name))) continue
      if (JSON.stringify(stored) === JSON.stringify(tag)) continue
      await replaceTag(context, tag)
      run.tagUpdated++
    }
    await notes.put({ key: TAG_CURSOR, value: cursor })
  })
}
