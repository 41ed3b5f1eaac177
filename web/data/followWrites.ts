import { isRecord, isText } from '@common/checks'
import { wait } from '@web/services/timers'
import type { ChangedRows, DataChange } from './changes'
import type { DataContext } from './context'
import { announceMemos } from './memos/announce'
import { getTotalActionCount } from './memos/queue'
import { tellRenamedTags } from './tags/renamedTags'

declare module '@web/services/eventBus' {
  interface BusEvents {
    /** There are more or fewer memos, of some kind or on some day. */
    'memo-counts-changed': void
    /** What the database has of the texts that are being written is another. */
    'drafts-changed': void
  }
}

const CHANNEL = 'kovra-data'

const COUNT_EVERY_MS = 300

/** Beyond this many changed memos it is quicker for views to load their lists anew. */
const MOST_SINGLE_MEMOS = 20

/**
 * Tells this window what other windows write and the others what this one writes, and keeps everybody
 * informed of how many changes wait for the service. Answers a function that ends it.
 */
export function followWrites(context: DataContext): () => void {
  const { database, services } = context
  const { changes } = database
  const { environment } = services
  const channel = environment.openChannel(CHANNEL)
  let counting: Promise<void> | null = null
  let isCountOld = false

  const warn = (error: unknown) => environment.log.warn('A change was not announced', error)

  async function announceCount(): Promise<void> {
    do {
      isCountOld = false
      context.tell('action-count-updated', await getTotalActionCount(context))
      // Counting thousands takes as long as sending one of them.
      await wait(environment.clock, COUNT_EVERY_MS)
    } while (isCountOld)
  }

  /** Many writes in a row are counted together. */
  function recount(): void {
    isCountOld = true
    counting ??= announceCount()
      .catch(warn)
      .finally(() => (counting = null))
  }

  async function showRemoteMemos(ids: DataChange['memos']): Promise<void> {
    if (ids !== 'all' && ids.size <= MOST_SINGLE_MEMOS) {
      const memos = await database.memos.bulkGet([...ids])
      await announceMemos(
        context,
        memos.flatMap((memo) => memo?.slug ?? []),
      )
    } else context.tell('many-memos-updated')
    context.tell('memo-list-updated')
  }

  const hearRenamedTags = tellRenamedTags(context)
  const endListening = changes.listen((change) => {
    const { tables, memos, tags, isRemote } = change
    if (!isRemote) channel.post({ tables: [...tables], memos: asMessage(memos), tags: asMessage(tags) })
    else if (tables.has('memos')) showRemoteMemos(memos).catch(warn)
    // A first load changes tags with every page. The lists are read anew when it ends.
    if ((tables.has('tags') || tables.has('tagInfos')) && !context.state.isInit) context.tell('calcTagTree')
    hearRenamedTags(change).catch(warn)
    if (tables.has('drafts')) context.tell('drafts-changed')
    if (tables.has('counts')) context.tell('memo-counts-changed')
    if (tables.has('memo_actions') || tables.has('tag_actions')) recount()
  })
  const endHearing = channel.listen((message) => {
    const change = readChange(message)
    if (change) changes.announce(change)
  })
  return () => {
    endListening()
    endHearing()
    channel.close()
  }
}

const asMessage = (rows: ChangedRows) => (rows === 'all' ? rows : [...rows])
const readRows = (rows: unknown): ChangedRows => (Array.isArray(rows) ? new Set(rows as number[]) : 'all')

function readChange(message: unknown): DataChange | null {
  if (!isRecord(message) || !Array.isArray(message.tables)) return null
  return {
    tables: new Set(message.tables.filter(isText)),
    memos: readRows(message.memos),
    tags: readRows(message.tags),
    isRemote: true,
  }
}
