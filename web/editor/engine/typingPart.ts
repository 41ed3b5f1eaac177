/**
 * For every move of the caret, WebKit gathers the whole editable text for the input method. In a long memo that takes
 * longer than all the rest of a key. So while plain letters are typed, only the block they go into counts as editable;
 * anything else that the user does ends that first.
 */
import { Extension } from '@tiptap/core'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet, type EditorView } from '@tiptap/pm/view'

/** With fewer blocks, marking them takes longer than it saves. */
const MANY_BLOCKS = 50

/** Transactions say with it that they write a typed letter. */
export const TYPED = 'typed'

const isTyping = new PluginKey<boolean>('isTyping')

const isPlainKey = ({ key, keyCode, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  // The number stands for a key that an input method takes.
  keyCode !== 229 &&
  !(ctrlKey || metaKey || altKey) &&
  (key.length === 1 || key === 'Backspace' || key === 'Shift')

function end(view: EditorView): boolean {
  if (isTyping.getState(view.state)) view.dispatch(view.state.tr.setMeta(isTyping, false))
  return false
}

export const TypingPart = Extension.create<{ isOn: () => boolean }>({
  name: 'typingPart',

  addProseMirrorPlugins() {
    const { isOn } = this.options
    return [
      new Plugin<boolean>({
        key: isTyping,
        state: {
          init: () => false,
          apply(transaction, was) {
            if (transaction.getMeta(TYPED)) return transaction.doc.childCount > MANY_BLOCKS && isOn()
            const isOver = transaction.docChanged || transaction.selectionSet
            return was && !isOver && transaction.getMeta(isTyping) !== false
          },
        },
        props: {
          attributes: (state): Record<string, string> =>
            isTyping.getState(state) ? { class: 'is-typing' } : {},
          decorations(state) {
            if (!isTyping.getState(state)) return null
            const { $head } = state.selection
            return DecorationSet.create(state.doc, [
              Decoration.node($head.before(1), $head.after(1), { class: 'is-typed-into' }),
            ])
          },
          handleDOMEvents: {
            keydown: (view, event) => !isPlainKey(event) && end(view),
            compositionstart: end,
            pointerdown: end,
            contextmenu: end,
            dragenter: end,
            blur: end,
          },
        },
      }),
    ]
  },
})
