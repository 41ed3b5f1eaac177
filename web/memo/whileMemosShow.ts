import { defineComponent, onBeforeUnmount, onMounted } from 'vue'
import { whenIdle } from '@web/services'
import { sheetOf } from '@web/shell/features'
import { useAppStore, useRootStore } from '@web/store'
import { copySelection, keepClipboard } from '@web/content/text/selectionCopy'

/** The first click on a card finds them loaded, also when the connection is gone by then. */
const loadWhatCardsOpen = () =>
  Promise.allSettled([
    import('./card/MemoPopoverMenu.vue'),
    import('@web/content/media/MemoMediaViewer.vue'),
    sheetOf('history')?.load(),
    sheetOf('annotate')?.load(),
  ])

/** Draws nothing: it is there for as long as memos are shown. */
export default defineComponent(() => {
  onMounted(() => {
    document.addEventListener('copy', copySelection)
    document.addEventListener('dragstart', copySelection)
    document.addEventListener('keydown', keepClipboard)
    whenIdle(loadWhatCardsOpen)
    // What the service takes of files. The editors of all windows go by it.
    whenIdle(() => useRootStore().isOnLine && void useAppStore().fetchFileStorageInfo({ silent: true }))
  })
  onBeforeUnmount(() => {
    document.removeEventListener('copy', copySelection)
    document.removeEventListener('dragstart', copySelection)
    document.removeEventListener('keydown', keepClipboard)
  })
  return () => null
})
