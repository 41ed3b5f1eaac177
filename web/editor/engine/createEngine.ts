import { Editor, type Extensions } from '@tiptap/core'
import { Fragment, type Node } from '@tiptap/pm/model'
import { EditorState, Selection } from '@tiptap/pm/state'
import type { EditorProps } from '@tiptap/pm/view'
import { clipboardProps, prepareCopying } from './clipboard'
import { parseDocument } from './memoParser'
import { memoSchema } from './schema'

export interface EngineOptions {
  /** What this editor can do beyond the text that every memo holds. */
  extensions?: Extensions
  /** HTML */
  content: () => string
  editorProps?: EditorProps
  onUpdate?: (editor: Editor) => void
  onTransaction?: (editor: Editor) => void
  onFocus?: () => void
  onBlur?: () => void
}

/** The text engine with a memo in it; it still has to be mounted. */
export function createEngine(options: EngineOptions): Editor {
  const engine: Editor = new Editor({
    element: null,
    extensions: [...memoSchema, ...(options.extensions ?? [])],
    injectCSS: false,
    // Rules that turn signs into formats take the signs away: "2*3*4" must stay. Lists are worth it.
    enableInputRules: ['bulletList', 'orderedList'],
    enablePasteRules: false,
    // It compares the whole document for every key, for listeners that we don't have.
    enableCoreExtensions: { delete: false },
    onBeforeCreate({ editor: { options: created, schema } }) {
      created.content = parseDocument(options.content(), schema).toJSON()
      created.editorProps = { ...options.editorProps, ...clipboardProps(schema) }
    },
    onUpdate: () => options.onUpdate?.(engine),
    onTransaction: () => options.onTransaction?.(engine),
    onFocus() {
      void prepareCopying()
      options.onFocus?.()
    },
    onBlur: () => options.onBlur?.(),
  })
  return engine
}

/** Puts another text in the place of the whole document; the user can take that back. */
export function replaceText({ state, view, schema }: Editor, html: string): void {
  view.dispatch(state.tr.replaceWith(0, state.doc.content.size, parseDocument(html, schema).content))
}

/** Puts a text before what is being written, as if it had never been away. */
export function putBefore({ state, view }: Editor, content: Fragment): void {
  view.dispatch(state.tr.insert(0, content).setMeta('addToHistory', false))
}

/** Begins the next memo, and answers it: nothing can be undone beyond this point. */
export function startAnew({ state, view, isDestroyed }: Editor, content = Fragment.empty): Node {
  const doc = state.schema.topNodeType.createAndFill(null, content)!
  if (isDestroyed) return doc
  const selection = Selection.atEnd(doc)
  view.updateState(EditorState.create({ doc, selection, plugins: state.plugins }))
  // Menus and buttons learn from transactions what is selected; a new state alone tells them nothing.
  view.dispatch(view.state.tr)
  return doc
}
