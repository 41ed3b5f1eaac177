import type { PiniaPluginContext, StoreGeneric } from 'pinia'
import { isOfDevice } from './accountStorage'

/** The modules of the open page that belong to its account. */
const modules = new Set<StoreGeneric>()

export const forgetModules = () => modules.clear()

/** A module that is kept under a key of the device describes the device. */
export function trackModules({ store, options }: PiniaPluginContext): void {
  if (!isOfDevice(options.persist?.key ?? '')) modules.add(store)
}

/**
 * Puts every module back to its beginning, those of features included. A module with a setup function
 * has to return a `$reset` of its own.
 */
export function resetModules(): void {
  for (const module of modules) {
    try {
      module.$reset()
    } catch (error) {
      console.error(`The store module ${module.$id} could not be reset`, error)
    }
  }
}
