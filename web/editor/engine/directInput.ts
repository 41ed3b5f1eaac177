/**
 * Writes typed letters into the document itself instead of letting the web view edit its page first. WebKit's own
 * editing walks through the whole text for every key: in a long memo that takes ten times as long.
 *
 * Words that an input method puts together, corrections and everything else keep their usual road.
 */
import { Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'

/** Watches the page for changes that the engine did not make. The engine's types leave it out. */
interface DomObserver {
  stop(): void
  start(): void
}

/** The part of one text node that the web view is about to change. */
function targetOf(event: InputEvent) {
  const [range] = event.getTargetRanges()
  if (!range || range.startContainer !== range.endContainer) return null
  const { startContainer: node, startOffset: start, endOffset: end } = range
  return { node, start, end }
}

type Target = NonNullable<ReturnType<typeof targetOf>>

/**
 * Makes the change in the page before the engine does. The engine replaces the whole text of a node, and then
 * WebKit lays out the whole paragraph anew; after a change of a few letters it goes on from there.
 */
function changePage(view: EditorView, { node, start, end }: Target, data: string): void {
  if (!(node instanceof Text)) return
  const { domObserver } = view as unknown as { domObserver: DomObserver }
  domObserver.stop()
  node.replaceData(start, end - start, data)
  domObserver.start()
}

export const DirectInput = Extension.create<{ isOn: () => boolean }>({
  name: 'directInput',

  addProseMirrorPlugins() {
    const { isOn } = this.options

    function onBeforeInput(view: EditorView, event: InputEvent): boolean {
      const { inputType, isComposing } = event
      const data = inputType === 'insertText' ? event.data : inputType === 'deleteContentBackward' ? '' : null
      if (data === null || isComposing || view.composing || !isOn()) return false
      const target = targetOf(event)
      if (!target) return false
      const from = view.posAtDOM(target.node, target.start)
      const to = view.posAtDOM(target.node, target.end)

      event.preventDefault()
      const change = () => view.state.tr.insertText(data, from, to).scrollIntoView()
      const isHandled =
        !!data && view.someProp('handleTextInput', (handle) => handle(view, from, to, data, change))
      if (isHandled) return true
      changePage(view, target, data)
      view.dispatch(change())
      return true
    }

    return [new Plugin({ props: { handleDOMEvents: { beforeinput: onBeforeInput } } })]
  },
})
