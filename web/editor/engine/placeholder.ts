import { Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'

/** What an empty editor says. The style sheet draws the text; it is no part of the document. */
export const Placeholder = Extension.create<{ text: () => string }>({
  name: 'placeholder',

  addProseMirrorPlugins() {
    return [
      new Plugin({
        props: {
          decorations: ({ doc }) => {
            const block = doc.firstChild
            if (doc.childCount > 1 || !block?.isTextblock || block.content.size || !this.editor.isEditable)
              return null
            const attributes = { class: 'is-empty is-editor-empty', 'data-placeholder': this.options.text() }
            return DecorationSet.create(doc, [Decoration.node(0, block.nodeSize, attributes)])
          },
        },
      }),
    ]
  },
})
