import type { PiniaPluginContext, StateTree } from 'pinia'
import { isRecord } from '@common/checks'
import { pageStorage } from './pageStorage'

/** How a module of the store survives a restart: as one JSON text under one key. */
export interface Persistence<State = StateTree> {
  /** "store:" and the module's name, unless said otherwise. */
  key?: string
  /** The fields to keep; all of them without it. */
  pick?: readonly (keyof State)[]
  /** Actions after which nothing is written; what they change is kept with the next action. */
  except?: readonly string[]
  /** What the user changes in one window holds in all. */
  isShared?: boolean
}

declare module 'pinia' {
  // eslint-disable-next-line @typescript-eslint/no-unused-vars
  export interface DefineStoreOptionsBase<S extends StateTree, Store> {
    persist?: Persistence<S>
  }
}

/**
 * Lays a stored value over a module's state. Fields that the module no longer has are forgotten, those
 * it gained since keep their beginnings; lists are taken whole. Where the state has an object or a list,
 * nothing else takes its place: views reach into them.
 */
function mergeStored<State>(state: State, stored: unknown): State {
  if (isRecord(state)) {
    if (!isRecord(stored)) return state
    const merge = ([key, value]: [string, unknown]) => [
      key,
      key in stored ? mergeStored(value, stored[key]) : value,
    ]
    return Object.fromEntries(Object.entries(state).map(merge)) as State
  }
  return (Array.isArray(state) && !Array.isArray(stored) ? state : stored) as State
}

/**
 * Restores each persisted module when it is first used, and writes it after each of its actions. Changes
 * from outside, the reset at sign-out above all, write nothing.
 */
export function persistModules({ store, options }: PiniaPluginContext): void {
  const { persist } = options
  if (!persist) return
  const { key = `store:${store.$id}`, pick, except = [], isShared } = persist

  const restore = () => {
    const text = pageStorage.get(key)
    if (!text) return
    try {
      const restored = mergeStored<StateTree>(store.$state, JSON.parse(text))
      if (typeof store.restoreState === 'function') store.restoreState(restored)
      else Object.assign(store.$state, restored)
    } catch (error) {
      console.warn(`Failed to restore ${store.$id} from localStorage`, error)
    }
  }
  restore()
  if (isShared) pageStorage.onOtherWindowChange((changed) => changed === key && restore())

  const save = () => {
    const { $state } = store
    const kept = pick ? Object.fromEntries(pick.map((field) => [field, $state[field as string]])) : $state
    pageStorage.set(key, JSON.stringify(kept))
  }
  store.$onAction(({ name, after }) => {
    // What has just been read is not written again: another window may have gone on meanwhile.
    if (name !== 'restoreState' && !except.includes(name)) after(save)
  })
}
