/** What every function of the data layer receives first. */
import type { EventBus, Services } from '@web/services'
import type { LocalDatabase } from './database'
import type { MemoSearchManager } from './search/memoSearchManager'
import type { DataState } from './state'
import type { TagRows } from './tags/tagRows'

export interface DataContext {
  services: Services
  /** Open, and belonging to the signed-in user, by the time an operation of `DBUtil` runs. */
  database: LocalDatabase
  state: DataState
  search: MemoSearchManager
  tagRows: TagRows
  /** Every write that the service should know of ends with this. */
  requestSync(): void
  /** Tells the views by the `eventBus`. Whatever goes wrong there, the work here goes on. */
  tell: EventBus['emit']
}
