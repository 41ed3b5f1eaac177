import { defineStore } from 'pinia'
import { passAiGate } from '@web/shell/ai'
import { closeSheet, openSheet } from '@web/shell/sheets'
import { hasRelatedMemos } from '../relatedSwitch'

/** The way into the random walk for a view that begins it at a memo of its own. */
export const useRandomWalkStore = defineStore('randomWalk', {
  /** A guide that the walk may bring has not been closed yet. */
  state: () => ({ guideShow: true }),
  persist: {},
  actions: {
    /** Without a memo chance picks one. Answers whether the walk opens. */
    async openModal(slug = ''): Promise<boolean> {
      if (!(await passAiGate('deeplink')) || !hasRelatedMemos()) return false
      openSheet('random_walk', { slug }, { forceOpen: true })
      return true
    },
    closeModal: () => closeSheet('random_walk'),
    closeGuide() {
      this.guideShow = false
    },
  },
})
