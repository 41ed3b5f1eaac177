import type { PiniaPluginContext, StoreGeneric } from 'pinia'

/** Modules that describe the device and not the account. */
const OUTLIVE_SIGN_OUT = ['apiEnv', 'networkDebug', 'debugConsole']

/** The modules of the page that is open. */
const modules = new Set<StoreGeneric>()

export const forgetModules = () => modules.clear()

export const trackModules = ({ store }: PiniaPluginContext) => void modules.add(store)

/**
 * Puts every module back to its beginning, those of features included. A module with a setup function
 * has to return a `$reset` of its own.
 */
export function resetModules(): void {
  for (const module of modules) {
    if (OUTLIVE_SIGN_OUT.includes(module.$id)) continue
    try {
      module.$reset()
    } catch (error) {
      console.error(`The store module ${module.$id} could not be reset`, error)
    }
  }
}
