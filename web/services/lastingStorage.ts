import type { TextStorage } from './environment'

/** Session storage lies in the memory of the same process: where this is missing, it has died. */
const ALIVE = 'kovra_storage_alive'

/**
 * Local storage of a page that may outlive the process behind it. The next one knows only what had reached the disk: half
 * a second is missing at least, or all that was written while a busy machine gave the process no time. So whoever looks
 * into it then has the last changes of this page made again first.
 */
export function lastingStorage(storage: TextStorage, sessionStorage: TextStorage): TextStorage {
  /** By key; null where it was removed. What another window has changed since is in its hands. */
  const changes = new Map<string, string | null>()
  storage.onOtherWindowChange((key) => (key === null ? changes.clear() : void changes.delete(key)))

  function set(key: string, text: string | null) {
    if (text === null) storage.removeItem(key)
    else storage.setItem(key, text)
    changes.set(key, text)
  }

  function whole(): TextStorage {
    if (sessionStorage.getItem(ALIVE)) return storage
    sessionStorage.setItem(ALIVE, 'yes')
    for (const [key, text] of changes) if (storage.getItem(key) !== text) set(key, text)
    return storage
  }

  whole()
  return {
    getItem: (key) => whole().getItem(key),
    keys: () => whole().keys(),
    setItem: (key, text) => void (whole(), set(key, text)),
    removeItem: (key) => void (whole(), set(key, null)),
    onOtherWindowChange: (listener) => storage.onOtherWindowChange(listener),
  }
}
