import { isNumber } from '@common/checks'
import { createServices, type ClientEnvironment, type PageState, type Services } from '@web/services'
import type { DataContext } from './context'
import { LocalDatabase } from './database'
import { followWrites } from './followWrites'
import { operations } from './operations'
import { DATABASE_RELOAD_KEY, NewerDatabase, openDatabase, tellWhenLost } from './openDatabase'
import { clearDB, ensureOwner, getUser } from './owner'
import { MemoSearchManager } from './search/memoSearchManager'
import type { DataState } from './state'
import { createSync, type Sync } from './sync/cycle'
import { followNews } from './sync/followNews'
import { resumeTagChange } from './tags/tagChanges'
import { TagRows } from './tags/tagRows'

/** The operations as views call them: without the context. */
type Bound<Operations> = {
  [Name in keyof Operations]: Operations[Name] extends (
    context: DataContext,
    ...parameters: infer Parameters
  ) => infer Result
    ? (...parameters: Parameters) => Promise<Awaited<Result>>
    : never
}

export type DBUtil = DataState &
  Bound<typeof operations> &
  Pick<Sync, 'sync' | 'syncWithPromise' | 'lookForNews'> & {
    /** Empties the database of its owner, who signs out and has agreed to lose what is not synced. */
    clearDB(): Promise<void>
    /** Deletes the database with everything in it. Load the page anew afterwards. */
    resetDB(): Promise<void>
  }

/** Everything behind the views of one page: its services and its local data. */
export type Client = Services & DataLayer

export function createClient(environment: ClientEnvironment, page: PageState): Client {
  const services = createServices(environment, page)
  const layer = createDataLayer(services)
  return {
    ...services,
    ...layer,
    close() {
      layer.close()
      services.close()
    },
  }
}

export interface DataLayer {
  DBUtil: DBUtil
  context: DataContext
  /** Ends everything that runs. A closed layer writes nothing any more. */
  close(): void
}

/** The local data of one page, on the services of that page. */
export function createDataLayer(services: Services): DataLayer {
  const { environment, networkManager } = services
  const indexedDB = tellWhenLost(environment.database.indexedDB, () => context.tell('database-lost'))
  const database = new LocalDatabase({ ...environment.database, indexedDB })
  const state: DataState = {
    isSyncing: false,
    isPulling: false,
    get isOffline() {
      return !networkManager.isOnline
    },
    isInit: false,
    isDatabaseNewer: false,
    deletedSlugs: [],
    deletedPinnedTag: '',
    runningVideos: new Map(),
  }
  const context: DataContext = {
    services,
    database,
    state,
    search: new MemoSearchManager(services, database),
    tagRows: new TagRows(database),
    requestSync: () => void sync.sync(),
    tell(name, ...payload) {
      try {
        services.eventBus.emit(name, ...payload)
      } catch (error) {
        environment.log.error(`A view failed when it heard of "${name}":`, error)
      }
    },
  }

  /** Opens the database for the signed-in user. Checked again whenever the windows share another one. */
  let opened: { user: unknown; isDone: Promise<void> } | null = null
  function ready(): Promise<void> {
    const user = getUser(context)?.id
    if (!opened || opened.user !== user) opened = { user, isDone: open() }
    return opened.isDone
  }

  async function open(): Promise<void> {
    try {
      await openDatabase(database, { indexedDB })
      environment.sessionStorage.removeItem(DATABASE_RELOAD_KEY)
      await ensureOwner(context)
      resumeTagChange(context).catch((error) => environment.log.warn('A tag is still half changed', error))
    } catch (error) {
      // The next operation tries again.
      opened = null
      if (error instanceof NewerDatabase) reportNewerDatabase()
      throw error
    }
  }

  function reportNewerDatabase(): void {
    state.isDatabaseNewer = true
    context.tell('showResetDatabase', true)
  }

  database.on('versionchange', ({ newVersion }) => {
    // Another window upgrades the database, or deletes it: stand out of its way.
    database.close()
    opened = null
    if (newVersion) reportNewerDatabase()
    // Else the library would open it again for whatever is still under way, and write there.
    return false
  })

  /** What waits for the service is its owner's: it must not travel with a session that may be another's. */
  async function readyToSync(): Promise<void> {
    await ready()
    if (!isNumber(getUser(context)?.id)) throw new Error('Nobody knows yet whose session this is')
  }
  const sync = createSync(context, readyToSync)
  const { authSession } = services
  let session = authSession.getGeneration()
  const ending = [
    // What a sync has still to send is not for the session that follows.
    authSession.subscribe(() => {
      if (session !== authSession.getGeneration()) sync.stop()
      session = authSession.getGeneration()
    }),
    followWrites(context),
    followNews(environment, sync.lookForNews),
    networkManager.onBackOnline(() => void sync.sync()),
    networkManager.addListener((isOnline) => {
      if (!isOnline) sync.stop()
    }),
  ]

  const bind =
    (operation: (context: DataContext, ...parameters: never[]) => unknown) =>
    async (...parameters: never[]) => {
      await ready()
      return operation(context, ...parameters)
    }
  const bound = Object.fromEntries(
    Object.entries(operations).map(([name, operation]) => [name, bind(operation)]),
  )
  return {
    // Assigned onto the state itself, so that its fields stay live.
    DBUtil: Object.assign(state, bound as unknown as Bound<typeof operations>, {
      sync: sync.sync,
      syncWithPromise: sync.syncWithPromise,
      lookForNews: sync.lookForNews,
      resetDB: () => database.delete(),
      async clearDB() {
        await clearDB(context).catch(async (error: unknown) => {
          // The disk may only be full, and what others have not synced is nowhere else.
          if (await database.setAside.count().catch(() => 0)) throw error
          // A damaged one would stay so for whoever signs in next.
          await database.delete()
        })
        opened = null
      },
    }),
    context,
    close() {
      sync.stop()
      for (const end of ending) end()
      context.search.close()
      database.close()
    },
  }
}
