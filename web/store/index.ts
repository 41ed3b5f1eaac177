/** The state of the page that is open, in modules. Features bring modules of their own. */
import { createPinia, type Pinia } from 'pinia'
import type { TextStorage } from '@web/services'
import { forgetModules, trackModules } from './moduleReset'
import { createPageStorage, usePageStorage } from './pageStorage'
import { persistModules } from './persistModules'

export { draftKeys, removeLateKeys, writeDraftsAgain } from './accountStorage'
export {
  type Draft,
  draftPlaces,
  newDraftsOf,
  onDraftChange,
  placeOfNew,
  readDraft,
  removeDraft,
  writeDraft,
} from './drafts'
export * from './modules/apiEnv'
export * from './modules/app'
export * from './modules/memoList'
export * from './modules/networkDebug'
export * from './modules/onboarding'
export * from './modules/sortMemo'
export * from './modules/stat'
export * from './modules/tagSort'
export {
  asFlag,
  asJson,
  asNumber,
  asOneOf,
  asText,
  asTexts,
  pageStorage,
  storedValue,
  type StoredFormat,
} from './pageStorage'
export { useRootStore } from './root'
export { leavePageOfAccount } from './root/signOut'
export type { AdvancedSearchQuery, Emoji, NotificationItem } from './root/state'
export { UserSettingType, type UserSetting } from './root/userSettings'

/**
 * Makes the store of one page and binds `pageStorage` to it. Modules are restored only once an app uses
 * it: install it before anything reads the store.
 */
export function createPageStore(storage: TextStorage): Pinia {
  usePageStorage(createPageStorage(storage))
  forgetModules()
  return createPinia().use(trackModules).use(persistModules)
}
