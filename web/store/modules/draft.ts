import { defineStore } from 'pinia'
import type { MemoFile } from '@web/data'

/**
 * The images of editor drafts, by the draft's key. The text of a draft is in local storage; its images
 * live only as long as the page.
 */
export const useDraftStore = defineStore('draft', {
  state: () => ({ drafts: {} as Record<string, { images: MemoFile[] }> }),
  getters: {
    getImages: (state) => (draftKey: string) => state.drafts[draftKey]?.images ?? [],
  },
  actions: {
    saveImages({ draftKey, images }: { draftKey: string; images: MemoFile[] }) {
      this.drafts[draftKey] = { images }
    },
    deleteImages({ draftKey }: { draftKey: string }) {
      delete this.drafts[draftKey]
    },
  },
})
