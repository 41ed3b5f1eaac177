import type { SharedObject } from './app/sharedObject'
import type { HostConfiguration } from './configuration'
import type { Desktop } from './platform/desktop'
import type { StoreManager } from './settings'
import type { Translator } from './translator'

/** What is there before any controller, and knows none of them. A controller picks what it needs of it. */
export interface HostBasics {
  desktop: Desktop
  configuration: HostConfiguration
  store: StoreManager
  shared: SharedObject
  translator: Translator
}
