/** The search index in a thread of its own: loading it must not hold up the page. */
import { LocalDatabase } from '../database'
import { openDatabase } from '../openDatabase'
import { MemoSearchEngine } from './memoSearchEngine'
import type { SearchAnswer, SearchRequest } from './messages'

const database = new LocalDatabase({ indexedDB, IDBKeyRange })
const engine = new MemoSearchEngine(database)

addEventListener('message', async ({ data }: MessageEvent<SearchRequest>) => {
  const answer = (message: SearchAnswer) => postMessage(message)
  try {
    await openDatabase(database, { indexedDB })
    // Name and parameters come from one request, so they fit each other.
    const run = engine[data.name].bind(engine) as (...parameters: unknown[]) => Promise<unknown>
    answer({ id: data.id, result: await run(...data.parameters) })
  } catch (error) {
    const { message, stack } = error instanceof Error ? error : new Error(String(error))
    answer({ id: data.id, error: { message, stack } })
  }
})
