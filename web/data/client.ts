import type { Services } from '@web/services'
import type { DataContext } from './context'
import { LocalDatabase } from './database'
import { operations } from './operations'
import { MemoSearchManager } from './search/memoSearchManager'
import type { DataState } from './state'

/** The operations as views call them: without the context. */
type Bound<Operations> = {
  [Name in keyof Operations]: Operations[Name] extends (
    context: DataContext,
    ...parameters: infer Parameters
  ) => infer Result
    ? (...parameters: Parameters) => Result
    : never
}

export type DBUtil = DataState & Bound<typeof operations>

export interface DataLayer {
  DBUtil: DBUtil
  context: DataContext
  /** Ends everything that runs. A closed layer writes nothing any more. */
  close(): void
}

export function createDataLayer(services: Services): DataLayer {
  const database = new LocalDatabase(services.environment.database)
  const state: DataState = {
    isSyncing: false,
    get isOffline() {
      return !services.networkManager.isOnline
    },
    isInit: false,
    updateMemoNum: 0,
    tagUpdated: 0,
    needClean: false,
  }
  const context: DataContext = {
    services,
    database,
    state,
    search: new MemoSearchManager(services, database),
  }

  const open = () => database.open()
  type Operation = (context: DataContext, ...parameters: unknown[]) => unknown
  const bound = Object.fromEntries(
    Object.entries(operations as unknown as Record<string, Operation>).map(([name, operation]) => [
      name,
      async (...parameters: unknown[]) => {
        await open()
        return operation(context, ...parameters)
      },
    ]),
  )
  return {
    // Assigned onto the state itself, so that its fields stay live.
    DBUtil: Object.assign(state, bound) as unknown as DBUtil,
    context,
    close() {
      context.search.close()
      database.close()
    },
  }
}
