import type { Services, TimerHandle } from '@web/services'
import { getTotals } from '../counts/readCounts'
import type { LocalDatabase } from '../database'
import type { MemoStatBreakdown, PeriodMemoStats } from '../queries/memoStatistics'
import type { FoundMemos, MemoQuery, MemoTraits } from './memoIndex'
import { MemoSearchEngine } from './memoSearchEngine'
import { startSearchWorker, type RunningSearch } from './startSearchWorker'

/** How long after a first list the index loads: the page has more urgent things to do. */
const LOAD_DELAY_MS = 1000

/** The texts of so many memos take some 50 MB. */
const MOST_TEXTS_UNASKED = 20_000

/**
 * The page's search index: in a worker where the platform has them, in the page itself elsewhere. It
 * follows every write, those of other windows too.
 */
export class MemoSearchManager {
  readonly #services: Services
  readonly #database: LocalDatabase
  readonly #stopListening: () => void
  #search: RunningSearch | null = null
  #isReady = false
  #loading: TimerHandle | null = null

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

  /** The ids of the live memos that have one of these traits. */
  findAlike(traits: MemoTraits): Promise<number[]> {
    return this.#answer(this.#started.findAlike(traits))
  }

  /** Sums up the memos created between two moments in Unix seconds, both included. */
  summarise(from: number, to: number): Promise<PeriodMemoStats> {
    return this.#answer(this.#started.summarise(from, to))
  }

  breakDown(): Promise<MemoStatBreakdown> {
    return this.#answer(this.#started.breakDown())
  }

  /**
   * Loads the index ahead of its first use, mostly with the texts. Those of very many memos take memory that
   * only some users want to spend: without the preference they load with the first search, which waits.
   */
  async ensureInitialized(): Promise<void> {
    const isWanted = this.#services.page.preference('flexSearchEnabled') === true
    const texts = isWanted || (await getTotals(this.#database)).live <= MOST_TEXTS_UNASKED
    await this.#answer(this.#started.ensureInitialized({ texts }))
  }

  /** Settles when the answer to this question is partial no more. */
  loadFor({ search }: MemoQuery): Promise<void> {
    return this.#answer(this.#started.ensureInitialized({ texts: !!search }))
  }

  loadSoon(): void {
    if (this.#isReady || this.#loading !== null) return
    const { clock, log } = this.#services.environment
    this.#loading = clock.setTimeout(() => {
      this.ensureInitialized().catch((error) => log.error('The search index did not load:', error))
    }, LOAD_DELAY_MS)
  }

  close(): void {
    this.#stopListening()
    if (this.#loading !== null) this.#services.environment.clock.clearTimeout(this.#loading)
    this.#forget()
  }

  /** Whatever was answered, the index has loaded for it. */
  async #answer<Result>(answer: Promise<Result>): Promise<Result> {
    const search = this.#search
    const result = await answer
    const isPartial = (result as Partial<FoundMemos> | undefined)?.isPartial
    if (search === this.#search && !isPartial) this.#isReady = true
    return result
  }

  get #started(): RunningSearch {
    return (this.#search ??= this.#start())
  }

  #start(): RunningSearch {
    const { log } = this.#services.environment
    if (typeof Worker === 'function') return startSearchWorker(log, () => this.#forget())
    return Object.assign(new MemoSearchEngine(this.#database), { close: () => undefined })
  }

  #forget(): void {
    this.#search?.close()
    this.#search = null
    this.#isReady = false
    this.#loading = null
  }
}
