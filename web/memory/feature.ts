import { defineFeature } from '@web/shell/features'
import { openSheet } from '@web/shell/sheets'
import { pageStorage, useRootStore } from '@web/store'
import { PROFILE_DRAFT } from './settings/profileDraft'

const openPane = (section: 'memory' | 'settings') => () =>
  openSheet('settings', { initialTab: `ai.${section}` })

export default defineFeature({
  settingsPanes: { ai: { load: () => import('./AiPane.vue') } },
  drafts: {
    'draft:memory-': { resume: openPane('memory') },
    [PROFILE_DRAFT]: { resume: openPane('settings') },
  },
  start() {
    // The client was quit while the user was typing their profile.
    if (pageStorage.get(PROFILE_DRAFT) !== null && useRootStore().me)
      void import('./settings/profile').then(async ({ sendProfile, uniteProfile }) => {
        await uniteProfile()
        await sendProfile({ silent: true })
      })
  },
})
