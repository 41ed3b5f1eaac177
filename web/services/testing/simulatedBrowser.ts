import { LOCAL_SIGNING_SECRET, type PageConfiguration } from '@common/pages/configuration'
import type {
  Clock,
  ClientEnvironment,
  SharedLocks,
  TextStorage,
  WindowChannel,
  WindowSignal,
} from '../environment'
import { createScriptedHost } from './scriptedHost'
import { SimulatedClock } from './simulatedClock'

type Browser = Pick<ClientEnvironment, 'clock' | 'fetch' | 'configuration'>

/** An open window: the environment of one client, and the means to end it. */
export interface SimulatedWindow extends ClientEnvironment {
  /**
   * Ends the window as a crash or a reload does: nothing that still runs there reaches the storage, the
   * network or the other windows, and its locks are free.
   */
  close(): void
  /** Lets something happen to the window. "offline" and "hidden" last until "online" and "visible". */
  signal(signal: WindowSignal): void
}

/**
 * One browser profile on one device: all its windows share storage, locks and channels, as the windows
 * of the real client do.
 *
 *     const browser = new SimulatedBrowser({ fetch: clock.holdingFor(fetch), clock, configuration })
 *     const laptop = createServices(browser.openWindow(), createTestPage())
 */
export class SimulatedBrowser {
  readonly stored = new Map<string, string>()
  private readonly windows = new Set<WindowParts>()
  /** For each lock that is taken, the end of the last one who waits for it. */
  private readonly queues = new Map<string, Promise<void>>()
  private readonly settings: Browser
  private chance = 1

  constructor(settings: Partial<Browser> = {}) {
    this.settings = {
      clock: new SimulatedClock(),
      fetch: () => Promise.reject(new TypeError('This test has no service')),
      configuration: testConfiguration(),
      ...settings,
    }
  }

  openWindow(changes: Partial<ClientEnvironment> = {}): SimulatedWindow {
    const own: WindowParts = {
      isOpen: true,
      storageListeners: new Set(),
      channels: new Set(),
      signalListeners: new Set(),
      end: noop,
    }
    const ended = new Promise<never>((_resolve, reject) => (own.end = () => reject(new WindowClosed())))
    ended.catch(noop)
    this.windows.add(own)
    const { fetch, clock } = { ...this.settings, ...changes }
    return {
      database: { indexedDB: globalThis.indexedDB, IDBKeyRange: globalThis.IDBKeyRange },
      host: createScriptedHost(),
      pageAddress: () => 'http://127.0.0.1/',
      replacePageAddress: noop,
      systemLanguage: 'en',
      userAgent: 'Mozilla/5.0 (X11; Linux x86_64)',
      isInPhoneApp: false,
      supportsWebp: false,
      random: { number: () => this.nextChance(), uuid: () => this.uuid() },
      log: { info: noop, warn: noop, error: noop },
      ...this.settings,
      ...changes,
      clock: clockOf(own, clock),
      fetch: (address, options) =>
        own.isOpen ? Promise.race([fetch(address, options), ended, abortOf(options?.signal)]) : ended,
      ...windowOf(own),
      storage: this.storageOf(own),
      sessionStorage: plainStorage(new Map()),
      locks: changes.locks === null ? null : this.locksOf(own, ended),
      openChannel: (name) => this.channelOf(own, name),
      close: () => {
        own.isOpen = false
        this.windows.delete(own)
        own.end()
      },
    }
  }

  private storageOf(own: WindowParts): TextStorage {
    const tellOthers = (key: string) => {
      for (const other of this.windows)
        if (other !== own) queueMicrotask(() => other.storageListeners.forEach((listener) => listener(key)))
    }
    return {
      ...plainStorage(this.stored),
      setItem: (key, value) => {
        if (!own.isOpen || this.stored.get(key) === value) return
        this.stored.set(key, value)
        tellOthers(key)
      },
      removeItem: (key) => {
        if (own.isOpen && this.stored.delete(key)) tellOthers(key)
      },
      onOtherWindowChange: (listener) => {
        own.storageListeners.add(listener)
        return () => own.storageListeners.delete(listener)
      },
    }
  }

  private locksOf(own: WindowParts, ended: Promise<never>): SharedLocks {
    return {
      hold: async (name, step, { ifFree = false } = {}) => {
        const before = this.queues.get(name)
        if (ifFree && before) return null
        const result = (async () => {
          await before
          if (!own.isOpen) throw new WindowClosed()
          return Promise.race([step(), ended])
        })()
        const end = result.then(noop, noop)
        this.queues.set(name, end)
        void end.then(() => this.queues.get(name) === end && this.queues.delete(name))
        return result
      },
    }
  }

  private channelOf(own: WindowParts, name: string): WindowChannel {
    const channel: OpenChannel = { name, listeners: new Set() }
    own.channels.add(channel)
    return {
      post: (message) => {
        if (!own.isOpen) return
        const copy = structuredClone(message)
        for (const window of this.windows)
          for (const other of window.channels)
            if (other.name === name && other !== channel)
              queueMicrotask(() => other.listeners.forEach((listener) => listener(copy)))
      },
      listen: (listener) => {
        channel.listeners.add(listener)
        return () => channel.listeners.delete(listener)
      },
      close: () => own.channels.delete(channel),
    }
  }

  private nextChance(): number {
    this.chance = (this.chance * 48271) % 2147483647
    return this.chance / 2147483647
  }

  private uuid(): string {
    const digits = Array.from({ length: 32 }, () => Math.floor(this.nextChance() * 16).toString(16)).join('')
    return digits.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12})$/, '$1-$2-4$3-8$4-$5')
  }
}

export function testConfiguration(changes: Partial<PageConfiguration> = {}): PageConfiguration {
  return {
    serviceAddress: 'http://127.0.0.1:1',
    signingSecret: LOCAL_SIGNING_SECRET,
    syncSpacing: { v1: 0, v2: 0 },
    memosPerRequest: 200,
    ...changes,
  }
}

interface OpenChannel {
  name: string
  listeners: Set<(message: unknown) => void>
}

interface WindowParts {
  isOpen: boolean
  storageListeners: Set<(key: string | null) => void>
  channels: Set<OpenChannel>
  signalListeners: Set<(signal: WindowSignal) => void>
  end: () => void
}

class WindowClosed extends Error {
  override name = 'AbortError'
  override message = 'The window is closed'
}

const noop = () => {}

/** Rejects like a real fetch, for scripted ones that don't listen to the signal. */
const abortOf = (signal?: AbortSignal | null) =>
  new Promise<never>((_resolve, reject) => {
    const abort = () => reject(new DOMException('The request was aborted', 'AbortError'))
    if (signal?.aborted) abort()
    signal?.addEventListener('abort', abort)
  })

function windowOf(own: WindowParts): Pick<SimulatedWindow, 'window' | 'signal'> {
  const past = new Set<WindowSignal>(['online', 'visible'])
  const opposite: Partial<Record<WindowSignal, WindowSignal>> = {
    online: 'offline',
    offline: 'online',
    visible: 'hidden',
    hidden: 'visible',
  }
  return {
    window: {
      isOnline: () => past.has('online'),
      isVisible: () => past.has('visible'),
      hasFocus: () => past.has('visible'),
      listen: (signal, listener) => {
        const hear = (heard: WindowSignal) => heard === signal && listener()
        own.signalListeners.add(hear)
        return () => own.signalListeners.delete(hear)
      },
    },
    signal: (signal) => {
      past.add(signal)
      const ended = opposite[signal]
      if (ended) past.delete(ended)
      own.signalListeners.forEach((hear) => hear(signal))
    },
  }
}

const plainStorage = (values: Map<string, string>): TextStorage => ({
  getItem: (key) => values.get(key) ?? null,
  setItem: (key, value) => void values.set(key, value),
  removeItem: (key) => void values.delete(key),
  keys: () => [...values.keys()],
  onOtherWindowChange: () => noop,
})

const clockOf = (own: WindowParts, clock: Clock): Clock => ({
  now: () => clock.now(),
  setTimeout: (run, delay) => clock.setTimeout(() => own.isOpen && run(), delay),
  clearTimeout: (timer) => clock.clearTimeout(timer),
})
