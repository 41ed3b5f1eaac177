import { shallowRef } from 'vue'
import type { PosterOptions } from './renderPoster'

/** What the user chose for the poster. It outlasts the sheet. */
export const shareOptions = shallowRef<PosterOptions>({
  ratio: '3:4',
  showPeakLabels: true,
  showStats: true,
  showKovra: true,
})
