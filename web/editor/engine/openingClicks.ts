/**
 * In a window of its own a memo opens its editor at the first click. Who clicks twice, as in a list, would select a word
 * there with the second one, and the next letter would replace it. So clicks that began before the editor only open it.
 */
import { Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'

export const OpeningClicks = Extension.create({
  name: 'openingClicks',
  addProseMirrorPlugins() {
    let hasOwnClick = false
    const onPress = (event: MouseEvent) => {
      if (event.detail < 2) hasOwnClick = true
      else if (!hasOwnClick) event.preventDefault()
    }
    return [new Plugin({ props: { handleDOMEvents: { mousedown: (_view, event) => onPress(event) } } })]
  },
})
