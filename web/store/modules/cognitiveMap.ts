/*
 * Keeps one flag that opens and closes a modal; without `persist`, each page load starts closed.
 */
import { defineStore } from 'pinia'

export const useCognitiveMapStore = defineStore('cognitiveMap', {
  state: () => ({ isOpen: false }),
  getters: { isModalOpen: (state) => state.isOpen },
  actions: {
    openModal() {
      this.isOpen = true
    },
    closeModal() {
      this.isOpen = false
    },
  },
})
