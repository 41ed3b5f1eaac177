import { defineStore } from 'pinia'

/** The full-screen editor of the daily review. */
export const useFullscreenEditorStore = defineStore('fullscreenEditor', {
  state: () => ({ show: false, progress: 0 }),
  actions: {
    open(progress: number) {
      this.progress = progress
      this.show = true
    },
    hide() {
      this.show = false
    },
  },
})
