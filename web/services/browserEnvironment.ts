import type { HostBridge } from '@common/host/messages'
import { CONFIGURATION_ELEMENT_ID, type PageConfiguration } from '@common/pages/configuration'
import { keepTokensFromStrangers, type GuardOptions } from './api/tokenGuard'
import type {
  ClientEnvironment,
  SharedLocks,
  TextStorage,
  WindowChannel,
  WindowSignal,
  WindowSignals,
} from './environment'
import { lastingStorage } from './lastingStorage'
import { hasNativeBridge } from './page/nativeBridge'

const PHONE_APP = /KovraApp\/\d/

/** The environment of the page that is open, in a window of the client or in a browser. */
export function browserEnvironment(
  host: HostBridge,
  onServiceLost?: GuardOptions['onLost'],
): ClientEnvironment {
  const ofWindow = textStorage(sessionStorage)
  const ofOrigin = textStorage(localStorage)
  // In a browser, somebody who clears what kovra has stored there wants none of it back.
  const storage = host.kind === 'desktop' ? lastingStorage(ofOrigin, ofWindow) : ofOrigin
  return {
    clock: {
      now: () => Date.now(),
      setTimeout: (run, delay) => window.setTimeout(run, delay),
      clearTimeout: (timer) => window.clearTimeout(timer as number),
    },
    storage,
    sessionStorage: ofWindow,
    database: { indexedDB, IDBKeyRange },
    // Called through an object the platform's fetch refuses to run.
    fetch: keepTokensFromStrangers((...request) => fetch(...request), {
      storage,
      onLost: onServiceLost,
    }),
    locks: 'locks' in navigator ? sharedLocks(navigator.locks) : null,
    openChannel,
    host,
    configuration: readConfiguration(document),
    pageAddress: () => location.href,
    replacePageAddress: (address) => history.replaceState(history.state, '', address),
    systemLanguage: navigator.language,
    userAgent: navigator.userAgent,
    // Asked before anything is drawn: an element of a memo could pass for the bridge by its name.
    isInPhoneApp: hasNativeBridge() || PHONE_APP.test(navigator.userAgent),
    supportsWebp: canWriteWebp(),
    window: windowSignals(),
    random: { number: () => Math.random(), uuid: () => crypto.randomUUID() },
    log: console,
  }
}

/** What whoever served a page has written into it. */
export function readConfiguration(page: Document): PageConfiguration {
  const text = page.getElementById(CONFIGURATION_ELEMENT_ID)?.textContent
  if (!text) throw new Error('This page was served without its configuration')
  return JSON.parse(text) as PageConfiguration
}

const textStorage = (storage: Storage): TextStorage => ({
  getItem: (key) => storage.getItem(key),
  setItem: (key, value) => storage.setItem(key, value),
  removeItem: (key) => storage.removeItem(key),
  keys: () => Object.keys(storage),
  onOtherWindowChange: (listener) =>
    listenTo(window, 'storage', (event) => {
      if ((event as StorageEvent).storageArea === storage) listener((event as StorageEvent).key)
    }),
})

const sharedLocks = (locks: LockManager): SharedLocks => ({
  hold: async (name, step, { ifFree = false } = {}) =>
    await locks.request(name, { ifAvailable: ifFree }, (lock) => (lock ? step() : null)),
})

function openChannel(name: string): WindowChannel {
  const channel = new BroadcastChannel(name)
  return {
    post: (message) => channel.postMessage(message),
    listen: (listener) => listenTo(channel, 'message', (event) => listener((event as MessageEvent).data)),
    close: () => channel.close(),
  }
}

const ACTIVITY = ['click', 'keydown', 'scroll']

function windowSignals(): WindowSignals {
  const isVisible = () => document.visibilityState === 'visible'
  const onVisibility = (listener: () => void, wanted: boolean) =>
    listenTo(document, 'visibilitychange', () => isVisible() === wanted && listener())
  const onAny = (listener: () => void, types: readonly string[]) => {
    const ends = types.map((type) => listenTo(document, type, listener))
    return () => ends.forEach((end) => end())
  }
  const start: Record<WindowSignal, (listener: () => void) => () => void> = {
    online: (listener) => listenTo(window, 'online', listener),
    offline: (listener) => listenTo(window, 'offline', listener),
    // On its way down, the focus of every field passes here too.
    focus: (listener) => listenTo(window, 'focus', ({ target }) => target === window && listener()),
    visible: (listener) => onVisibility(listener, true),
    hidden: (listener) => onVisibility(listener, false),
    activity: (listener) => onAny(listener, ACTIVITY),
    presence: (listener) => onAny(listener, [...ACTIVITY, 'pointermove', 'pointerdown']),
    unload: (listener) => listenTo(window, 'pagehide', listener),
  }
  return {
    isOnline: () => navigator.onLine,
    isVisible,
    hasFocus: () => document.hasFocus(),
    listen: (signal, listener) => start[signal](listener),
  }
}

/** Listens until the answered function is called. Scrolling does not bubble, so it is caught on its way down. */
function listenTo(target: EventTarget, type: string, listener: (event: Event) => void): () => void {
  const options = { capture: true, passive: true }
  target.addEventListener(type, listener, options)
  return () => target.removeEventListener(type, listener, options)
}

function canWriteWebp(): boolean {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = 1
  return canvas.toDataURL('image/webp').startsWith('data:image/webp')
}
