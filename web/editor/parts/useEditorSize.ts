import { nextTick, onBeforeUnmount, ref } from 'vue'
import { eventTracker } from '@web/services'

/**
 * How much room the writing area of the home list takes: "open" once the user writes, "small" while they read the
 * list, "expanded" when they ask for more.
 */
type EditorSize = 'resting' | 'open' | 'small' | 'expanded'

/** An editor that takes the focus as it appears begins open: growing, it would push the list down. */
export function useEditorSize(takesFocus: boolean) {
  const size = ref<EditorSize>(takesFocus ? 'open' : 'resting')
  let list: HTMLElement | undefined
  const makeSmall = () => (size.value = 'small')
  onBeforeUnmount(() => {
    list?.removeEventListener('scroll', makeSmall)
    list = undefined
  })

  return {
    size,
    open() {
      if (size.value !== 'expanded') size.value = 'open'
    },
    toggleEditorExpand() {
      const isExpanding = size.value !== 'expanded'
      size.value = isExpanding ? 'expanded' : 'open'
      eventTracker.track('memo_editor_expand', { type: isExpanding ? 'expand' : 'collapse' })
    },
    /** Lists call it after each load: one listener is enough. */
    async editorToggle(scrolled: HTMLElement) {
      if (list === scrolled) return
      list?.removeEventListener('scroll', makeSmall)
      list = scrolled
      // The list may still scroll to its beginning.
      await nextTick()
      if (list === scrolled) scrolled.addEventListener('scroll', makeSmall, { passive: true })
    },
  }
}
