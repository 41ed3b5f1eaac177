import type { Services } from '@web/services'
import type { LocalDatabase } from '../database'
import type { MemoStatBreakdown, PeriodMemoStats } from '../queries/memoStatistics'
import type { FoundMemos, MemoQuery } from './memoIndex'
import { MemoSearchEngine, type MemoSearch } from './memoSearchEngine'
import type { SearchAnswer, SearchRequest } from './messages'

type Pending = { resolve: (result: unknown) => void; reject: (error: Error) => void }

export interface RemoteSearch extends MemoSearch {
  close(): void
}

/** Speaks with the worker. `onEnd` hears that it failed; all that was asked of it fails too. */
function startWorker(onEnd: () => void): RemoteSearch {
  const worker = new Worker(new URL('./searchWorker.ts', import.meta.url), { type: 'module' })
  const pending = new Map<number, Pending>()
  let lastId = 0

  function end(reason: string) {
    worker.terminate()
    for (const { reject } of pending.values()) reject(new Error(reason))
    pending.clear()
  }
  worker.onmessage = ({ data }: MessageEvent<SearchAnswer>) => {
    const waiting = pending.get(data.id)
    pending.delete(data.id)
    if ('result' in data) waiting?.resolve(data.result)
    else {
      console.error('Error from search worker:', data.error.stack ?? data.error.message)
      waiting?.reject(new Error(data.error.message))
    }
  }
  worker.onerror = (event) => {
    console.error('An error occurred in the search worker:', event.message)
    end('Worker terminated unexpectedly.')
    onEnd()
  }

  const ask =
    <Name extends keyof MemoSearch>(name: Name) =>
    (...parameters: Parameters<MemoSearch[Name]>) =>
      new Promise<unknown>((resolve, reject) => {
        pending.set(++lastId, { resolve, reject })
        worker.postMessage({ id: lastId, name, parameters } as SearchRequest)
      }) as ReturnType<MemoSearch[Name]>
  return {
    ensureInitialized: ask('ensureInitialized'),
    refresh: ask('refresh'),
    find: ask('find'),
    summarise: ask('summarise'),
    breakDown: ask('breakDown'),
    close: () => end('The search was closed.'),
  }
}

/** How long after a first list the index loads: the page has more urgent things to do. */
const LOAD_DELAY_MS = 1000

/**
 * The page's search index: in a worker where the platform has them, in the page itself elsewhere. It
 * follows every write, those of other windows too.
 */
export class MemoSearchManager {
  readonly #services: Services
  readonly #database: LocalDatabase
  readonly #stopListening: () => void
  #search: RemoteSearch | null = null
  #isReady = false
  #isScheduled = false

  constructor(services: Services, database: LocalDatabase) {
    this.#services = services
    this.#database = database
    this.#stopListening = database.changes.listen(({ tables, memos }) => {
      if (!tables.has('memos')) return
      // An index that missed a change must not answer: the next question loads a new one.
      this.#search?.refresh(memos === 'all' ? memos : [...memos]).catch(() => this.#forget())
    })
  }

  /** Whether questions about lists are answered at once. */
  get isReady(): boolean {
    return this.#isReady
  }

  /** Finds the live memos that pass a filter. Loads the index first if need be. */
  find(query: MemoQuery): Promise<FoundMemos> {
    return this.#answer(this.#started.find(query, this.#services.environment.clock.now()))
  }

  /** Sums up the memos created between two moments in Unix seconds, both included. */
  summarise(from: number, to: number): Promise<PeriodMemoStats> {
    return this.#answer(this.#started.summarise(from, to))
  }

  breakDown(): Promise<MemoStatBreakdown> {
    return this.#answer(this.#started.breakDown())
  }

  /** Loads the index ahead of its first use, and the texts too if the user wants searches prepared. */
  async ensureInitialized(): Promise<void> {
    const texts = this.#services.page.preference('flexSearchEnabled') === true
    await this.#answer(this.#started.ensureInitialized({ texts }))
  }

  loadSoon(): void {
    if (this.#isReady || this.#isScheduled) return
    this.#isScheduled = true
    this.#services.environment.clock.setTimeout(() => {
      this.ensureInitialized().catch((error) => console.error('The search index did not load:', error))
    }, LOAD_DELAY_MS)
  }

  close(): void {
    this.#stopListening()
    this.#search?.close()
    this.#forget()
  }

  /** Whatever was answered, the index has loaded for it. */
  async #answer<Result>(answer: Promise<Result>): Promise<Result> {
    const search = this.#search
    const result = await answer
    if (search === this.#search) this.#isReady = true
    return result
  }

  get #started(): RemoteSearch {
    return (this.#search ??= this.#start())
  }

  #start(): RemoteSearch {
    if (typeof Worker === 'function') return startWorker(() => this.#forget())
    return Object.assign(new MemoSearchEngine(this.#database), { close: () => undefined })
  }

  #forget(): void {
    this.#search = null
    this.#isReady = false
    this.#isScheduled = false
  }
}
