/**
 * Writes typed letters into the document itself instead of letting the web view edit its page first. WebKit's own
 * editing walks through the whole text for every key: in a long memo that takes ten times as long.
 *
 * Words that an input method puts together, corrections and everything else keep their usual road.
 */
import { Extension } from '@tiptap/core'
import { Plugin, type Transaction } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { TYPED } from './typingPart'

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

/** The engine replaces the whole text of a node. From this length on that takes WebKit longer than all the rest. */
const LONG_TEXT = 1000

/**
 * Dispatches a change of a few letters. In a long text it is made in the page first: WebKit then lays out only
 * what follows, and the engine finds the text as it should be.
 */
function dispatchTyped(
  view: EditorView,
  { node, start, end }: Target,
  data: string,
  change: Transaction,
): void {
  if (!(node instanceof Text) || node.length < LONG_TEXT) return view.dispatch(change)
  const { domObserver } = view as unknown as { domObserver: DomObserver }
  const changePage = (from: number, to: number, text: string) => {
    domObserver.stop()
    node.replaceData(from, to - from, text)
    domObserver.start()
  }
  changePage(start, end, data)
  view.dispatch(change)
  // A letter that begins a tag, or bold text, got an element of its own: here it would stand twice.
  const known = node.isConnected ? view.posAtDOM(node, node.length) - view.posAtDOM(node, 0) : node.length
  if (known < node.length) changePage(start, start + data.length, '')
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
      const change = () => view.state.tr.insertText(data, from, to).scrollIntoView().setMeta(TYPED, true)
      const isHandled =
        !!data && view.someProp('handleTextInput', (handle) => handle(view, from, to, data, change))
      if (isHandled) return true
      dispatchTyped(view, target, data, change())
      return true
    }

    return [new Plugin({ props: { handleDOMEvents: { beforeinput: onBeforeInput } } })]
  },
})
