import { watch } from 'vue'
import type { KoEditorMethods } from '@web/editor'
import { host } from '@web/services'

const LEAST_WINDOW_HEIGHT = 400
/** Room for the text when the editing begins, and the least that the user can leave it. */
const WANTED_TEXT_HEIGHT = 200
const LEAST_TEXT_HEIGHT = 140

/** Asks the host for a window in which text, pictures and buttons all have room. */
export function useEditingHeight(editor: () => KoEditorMethods | null | undefined): void {
  watch(
    () => editor()?.editor?.view.dom,
    (text, _, onCleanup) => {
      if (!text) return
      function requestEditingHeight() {
        const aroundText = window.innerHeight - text!.offsetHeight
        const height = Math.max(LEAST_WINDOW_HEIGHT, aroundText + WANTED_TEXT_HEIGHT)
        if (height > window.innerHeight) host.send('show-memo-window', { height, grow: true })
        host.send('pin-window:min-height', { minHeight: aroundText + LEAST_TEXT_HEIGHT })
      }
      requestEditingHeight()
      // The text gives way when pictures come, and only then is there something new to ask for.
      let aroundText = window.innerHeight - text.offsetHeight
      const sizes = new ResizeObserver(() => {
        const before = aroundText
        aroundText = window.innerHeight - text.offsetHeight
        if (text.isConnected && aroundText !== before) requestEditingHeight()
      })
      sizes.observe(text)
      onCleanup(() => {
        sizes.disconnect()
        host.send('pin-window:min-height', { minHeight: 0 })
      })
    },
    { flush: 'post' },
  )
}
