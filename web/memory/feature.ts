import { defineFeature } from '@web/shell/features'
import { pageStorage, useRootStore } from '@web/store'
import { PROFILE_DRAFT } from './settings/profileDraft'

export default defineFeature({
  settingsPanes: { ai: { load: () => import('./AiPane.vue') } },
  start() {
    // The client was quit while the user was typing their profile.
    if (pageStorage.get(PROFILE_DRAFT) !== null && useRootStore().me)
      void import('./settings/profile').then(({ sendProfile }) => sendProfile({ silent: true }))
  },
})
