import { defineStore } from 'pinia'
import { reactive, toRefs } from 'vue'
import { accountPart } from './account'
import { filtersPart } from './filters'
import { notificationsPart } from './notifications'
import { preferencesPart } from './preferences'
import { signOutPart } from './signOut'
import { followOtherWindows, initialState } from './state'
import { tagsPart } from './tags'
import { userSettingsPart } from './userSettings'
import { viewPart } from './view'

/** What many views share: the user, tags, filters, settings, and what the page shows at the moment. */
export const useRootStore = defineStore('root', () => {
  const state = reactive(initialState())
  followOtherWindows(state)
  return {
    ...toRefs(state),
    ...accountPart(state),
    ...userSettingsPart(state),
    ...preferencesPart(state),
    ...tagsPart(state),
    ...filtersPart(state),
    ...viewPart(state),
    ...notificationsPart(state),
    ...signOutPart(state),
    $reset: () => void Object.assign(state, initialState()),
  }
})
