/** Lets the quick-note window grow with its text. */
import { onBeforeUnmount, watch } from 'vue'
import type { KoEditorMethods } from '@web/editor'
import { host } from '@web/services'

/** How high the window must be for the text to need no scrolling. */
function neededHeight(text: HTMLElement): number {
  const { lastElementChild, scrollTop, clientHeight } = text
  if (!lastElementChild) return 0
  const below = parseFloat(getComputedStyle(text).paddingBottom)
  const textEnd = lastElementChild.getBoundingClientRect().bottom - text.getBoundingClientRect().top
  return Math.ceil(window.innerHeight - clientHeight + textEnd + scrollTop + below)
}

export function useTextHeight(editor: () => KoEditorMethods | null): void {
  let frame = 0
  let told = 0

  function tell(text: HTMLElement) {
    frame = 0
    const height = neededHeight(text)
    if (height === told) return
    told = height
    host.send('resize-tray', { height })
  }

  watch(
    () => editor()?.editor,
    (engine, _, onCleanup) => {
      if (!engine) return
      const { dom } = engine.view
      const measure = () => (frame ||= requestAnimationFrame(() => tell(dom)))
      engine.on('update', measure)
      // Pictures below the text take room from it, and its last lines may be where the user writes.
      const pictures = new MutationObserver(() => {
        measure()
        engine.commands.scrollIntoView()
      })
      pictures.observe(dom.closest('.editor')!, { childList: true })
      onCleanup(() => {
        engine.off('update', measure)
        pictures.disconnect()
      })
    },
  )
  onBeforeUnmount(() => cancelAnimationFrame(frame))
}
