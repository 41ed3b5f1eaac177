/**
 * Figure references: "图2" leads to the second picture of the memo. Written or pasted, it becomes a node of its
 * own as soon as its number stands there; a letter right behind it shows that it was a word after all.
 */
import { mergeAttributes, Node } from '@tiptap/core'
import { closeHistory } from '@tiptap/pm/history'
import { Fragment, type Node as DocumentNode, Slice } from '@tiptap/pm/model'
import { type EditorState, Plugin, PluginKey, TextSelection, type Transaction } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { detectImageRef, IMAGE_REF_CLASS } from '@common/memos/imageRefs'
import { blockText } from './changedRange'
import { AFTER_COMPOSITION_MS } from './composing'

export interface ActiveImageRef {
  /** Its place in the document. */
  position: number
  seq: number
  element: HTMLElement
}

interface ImageRefOptions {
  /** How many pictures and videos the memo has. */
  getMediaCount: () => number
  onActivate: (reference: ActiveImageRef) => void
  onHover: (element: HTMLElement, seq: number) => void
  onHoverEnd: () => void
}

const LONGEST_REFERENCE = 3

/** A reference in a tag or an address would break it. */
const isInsideWord = (textBefore: string): boolean => {
  const word = textBefore.split(/[\s\uFFFC]/).at(-1)!
  return /#|https?:\/\/|^www\./i.test(word)
}

/** Makes the reference that ends at the caret a node; null when there is none. */
function convertBeforeCaret(state: EditorState, mediaCount: number): Transaction | null {
  const { $from, empty } = state.selection
  const block = $from.parent
  if (!mediaCount || !empty || !block.isTextblock) return null
  const offset = $from.parentOffset
  const near = blockText(block, Math.max(0, offset - LONGEST_REFERENCE), offset)
  const next = blockText(block, offset, Math.min(block.content.size, offset + 1))
  const reference = detectImageRef(near, next, mediaCount)
  if (!reference) return null
  const start = offset - reference.text.length
  if (isInsideWord(blockText(block, 0, start))) return null

  const marks = state.storedMarks ?? $from.marks()
  const node = state.schema.nodes.imageRef!.create(reference, null, marks)
  const from = $from.pos - reference.text.length
  return state.tr.replaceWith(from, $from.pos, node).setStoredMarks(marks.length ? marks : null)
}

const isReference = (node: DocumentNode | null | undefined): node is DocumentNode =>
  node?.type.name === 'imageRef'

/** The text that a reference was made of, with its marks; nothing for an empty one. */
const asText = (reference: DocumentNode, more = ''): Fragment => {
  const text = reference.attrs.text + more
  return text ? Fragment.from(reference.type.schema.text(text, reference.marks)) : Fragment.empty
}

/** Makes a reference plain text again, and puts the caret behind it. */
export function unlinkImageRef(view: EditorView, position: number): boolean {
  const reference = view.state.doc.nodeAt(position)
  if (!isReference(reference)) return false
  const text = asText(reference)
  const change = view.state.tr.replaceWith(position, position + 1, text)
  view.dispatch(change.setSelection(TextSelection.create(change.doc, position + text.size)).scrollIntoView())
  view.focus()
  return true
}

/** References to pictures that this memo doesn't have stay text. */
function withoutStrangeReferences(content: Fragment, mediaCount: number): Fragment {
  let result = Fragment.empty
  content.forEach((node) => {
    const isStrange = isReference(node) && node.attrs.seq > mediaCount
    result = result.append(
      isStrange
        ? asText(node)
        : Fragment.from(node.isLeaf ? node : node.copy(withoutStrangeReferences(node.content, mediaCount))),
    )
  })
  return result
}

function referencePlugin(options: ImageRefOptions): Plugin {
  /** What the last key made. A letter behind it takes it back. */
  let lastMade: DocumentNode | null = null

  const convert = (view: EditorView) => {
    const change = convertBeforeCaret(view.state, options.getMediaCount())
    // A step of its own: one undo gives the text back.
    if (change) view.dispatch(closeHistory(change))
    lastMade = change ? view.state.selection.$from.nodeBefore : null
  }

  return new Plugin({
    key: new PluginKey('kovra-image-ref'),
    appendTransaction(transactions, _before, state) {
      const isPaste = transactions.some((transaction) => transaction.getMeta('uiEvent') === 'paste')
      return isPaste ? convertBeforeCaret(state, options.getMediaCount()) : null
    },
    props: {
      handleTextInput(view, from, to, text) {
        if (view.composing || !options.getMediaCount()) return false
        const before = view.state.doc.resolve(from).nodeBefore
        if (from === to && isReference(before) && before === lastMade && /^[a-z0-9]/i.test(text)) {
          lastMade = null
          view.dispatch(view.state.tr.replaceWith(from - 1, from, asText(before, text)))
          return true
        }
        lastMade = null
        if (!/[1-9一二三四五六七八九十]$/.test(text)) return false
        view.dispatch(view.state.tr.insertText(text, from, to).scrollIntoView())
        convert(view)
        return true
      },
      transformPasted: (slice) =>
        new Slice(
          withoutStrangeReferences(slice.content, options.getMediaCount()),
          slice.openStart,
          slice.openEnd,
        ),
      handleClickOn(view, _position, node, nodePosition, event) {
        const element = view.nodeDOM(nodePosition)
        if (!isReference(node) || event.button || !(element instanceof HTMLElement)) return false
        options.onHoverEnd()
        options.onActivate({ position: nodePosition, seq: node.attrs.seq, element })
        return true
      },
      handleDOMEvents: {
        compositionend(view) {
          setTimeout(() => {
            if (!view.isDestroyed && !view.composing) convert(view)
          }, AFTER_COMPOSITION_MS)
        },
        pointerover(_view, { target }) {
          const element = (target as Element).closest<HTMLElement>(`.${IMAGE_REF_CLASS}`)
          if (element) options.onHover(element, Number(element.dataset.seq) || 0)
        },
        pointerout(_view, { target, relatedTarget }) {
          const element = (target as Element).closest(`.${IMAGE_REF_CLASS}`)
          if (element && !element.contains(relatedTarget as Element | null)) options.onHoverEnd()
        },
      },
    },
    view: () => ({
      update(view, before) {
        if (before.doc !== view.state.doc) options.onHoverEnd()
      },
    }),
  })
}

export const ImageRefNode = Node.create<ImageRefOptions>({
  name: 'imageRef',
  group: 'inline',
  inline: true,
  atom: true,
  selectable: false,
  draggable: false,

  addOptions: () => ({
    getMediaCount: () => 0,
    onActivate: () => undefined,
    onHover: () => undefined,
    onHoverEnd: () => undefined,
  }),

  addAttributes: () => ({
    seq: { default: 1, parseHTML: (anchor) => Number(anchor.dataset.seq), rendered: false },
    text: { default: '', parseHTML: (anchor) => anchor.textContent, rendered: false },
  }),

  parseHTML: () => [
    {
      tag: `a.${IMAGE_REF_CLASS}[data-seq]`,
      priority: 1000,
      getAttrs: (anchor) => /^[1-9]\d*$/.test(anchor.dataset.seq ?? '') && !!anchor.textContent && null,
    },
  ],

  renderHTML: ({ node, HTMLAttributes }) => [
    'a',
    mergeAttributes(HTMLAttributes, { class: IMAGE_REF_CLASS, 'data-seq': node.attrs.seq }),
    node.attrs.text,
  ],

  renderText: ({ node }) => node.attrs.text,

  // Asked for the schema of every node.
  extendNodeSchema: ({ name }) =>
    name === 'imageRef' ? { leafText: (node: DocumentNode) => node.attrs.text } : {},

  addKeyboardShortcuts() {
    /** What stands right beside the caret, when that is a reference. */
    const beside = (side: 'nodeBefore' | 'nodeAfter') => {
      const { $from, empty } = this.editor.state.selection
      return empty && isReference($from[side]) ? $from.pos : null
    }
    const remove = (side: 'nodeBefore' | 'nodeAfter') => () => {
      const position = beside(side)
      if (position === null) return false
      const from = side === 'nodeBefore' ? position - 1 : position
      return this.editor.commands.deleteRange({ from, to: from + 1 })
    }
    const moveOver = (side: 'nodeBefore' | 'nodeAfter') => () => {
      const position = beside(side)
      if (position === null) return false
      return this.editor.commands.setTextSelection(side === 'nodeBefore' ? position - 1 : position + 1)
    }
    return {
      Backspace: remove('nodeBefore'),
      Delete: remove('nodeAfter'),
      ArrowLeft: moveOver('nodeBefore'),
      ArrowRight: moveOver('nodeAfter'),
    }
  },

  addProseMirrorPlugins() {
    return [referencePlugin(this.options)]
  },
})
