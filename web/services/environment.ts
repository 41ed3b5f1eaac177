/**
 * All that the services of one page take from outside. No module below `services/` or `data/` keeps
 * state of its own or reads the time by itself: everything hangs on one client, made from one
 * environment. So two whole clients run side by side in one test, in a time that the test controls.
 */
import type { HostBridge } from '@common/host/messages'
import type { PageConfiguration } from '@common/pages/configuration'
import type { User } from '@common/service/answer'
import type { Language } from '@common/texts/define'

export type TimerHandle = unknown

export interface Clock {
  /** Epoch milliseconds. */
  now(): number
  setTimeout(run: () => void, delay: number): TimerHandle
  clearTimeout(timer: TimerHandle): void
}

/** Local or session storage, with the changes that other windows make. */
export interface TextStorage {
  getItem(key: string): string | null
  setItem(key: string, value: string): void
  removeItem(key: string): void
  keys(): string[]
  /** `key` is null when everything was cleared. Answers a function that ends the listening. */
  onOtherWindowChange(listener: (key: string | null) => void): () => void
}

/** Named locks that all windows of the origin share. */
export interface SharedLocks {
  /** Runs the step while holding the lock. With `ifFree` it answers null at once when the lock is taken. */
  hold<Result>(
    name: string,
    step: () => Promise<Result>,
    options?: { ifFree?: boolean },
  ): Promise<Result | null>
}

/** Tells the other windows of this origin; the sender does not hear itself. */
export interface WindowChannel {
  post(message: unknown): void
  listen(listener: (message: unknown) => void): () => void
  close(): void
}

export interface ClientEnvironment {
  clock: Clock
  storage: TextStorage
  sessionStorage: TextStorage
  database: { indexedDB: IDBFactory; IDBKeyRange: typeof IDBKeyRange }
  fetch: typeof globalThis.fetch
  /** Null where the platform has none. */
  locks: SharedLocks | null
  openChannel(name: string): WindowChannel
  host: HostBridge
  configuration: PageConfiguration
  /** The address of the page as it is now, with query and hash. */
  pageAddress(): string
  /** Shows another address for the page that is open, without a step in the history. */
  replacePageAddress(address: string): void
  /** The language of the web view, "zh-CN" for instance. */
  systemLanguage: string
  userAgent: string
  /** Whether the service's phone app shows this page. Its bridge and its user agent say so: no link can write them. */
  isInPhoneApp: boolean
  /** Whether the page can show WebP pictures; the service then sends those. */
  supportsWebp: boolean
  window: WindowSignals
  random: Random
  /** Where the services tell what they do. A page gives its console, a test what suits it. */
  log: Log
}

/** What happens to the window that shows the page. */
export interface WindowSignals {
  /** What the web view believes. It often says so when nothing can be reached. */
  isOnline(): boolean
  isVisible(): boolean
  /** Keys go to it. A visible window may lie behind others. */
  hasFocus(): boolean
  /** Answers a function that ends the listening. */
  listen(signal: WindowSignal, listener: () => void): () => void
}

export type WindowSignal =
  | 'online'
  | 'offline'
  | 'focus'
  | 'visible'
  | 'hidden'
  /** The user clicked, typed or scrolled. */
  | 'activity'
  /** The same, or the pointer only moved over the page: somebody is there. */
  | 'presence'
  | 'unload'

/** Chance, so that a test can replay it. Nothing secret hangs on it. */
export interface Random {
  /** At least 0, less than 1. */
  number(): number
  uuid(): string
}

export type Log = Pick<Console, 'info' | 'warn' | 'error'>

export type ApiEnvironment = 'prod' | 'test' | 'pre'

export interface Notice {
  message: string
  type: 'error' | 'success' | 'info' | 'warning'
  isClosable?: boolean
}

/**
 * What the services ask of the page above them. The store answers it in a page; tests answer it with a
 * few lines. Each field is read at the moment it is needed.
 */
export interface PageState {
  user(): User | null
  /** The language of the page's texts. What the services say, and what the service answers, is in it too. */
  language(): Language
  apiEnvironment(): ApiEnvironment
  setApiEnvironment(environment: ApiEnvironment): void
  /** Changes fields of the signed-in user, a renewed access token for instance. */
  updateUser(changes: Partial<User>): void
  /** The session changes hands: nobody is known until the service has said whose it is now. */
  forgetUser(): void
  /** The service ended the session. Work that is not synced yet stays, for its owner. */
  endSession(reason: string): void
  /** A value of the preferences, "flexSearchEnabled" for instance. */
  preference(name: string): unknown
  isNetworkDebugOn(): boolean
  showNotice(notice: Notice): void
  showAlert(alert: { title: string; html: string; button: string }): void
  /** The service answered that the user has switched AI features off. */
  showAiDisabled(): void
}
