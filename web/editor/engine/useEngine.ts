import { Editor, type Extensions } from '@tiptap/core'
import { Fragment } from '@tiptap/pm/model'
import { EditorState, Selection } from '@tiptap/pm/state'
import type { EditorProps } from '@tiptap/pm/view'
import { onBeforeUnmount, onMounted, reactive, readonly, type ShallowRef, shallowRef } from 'vue'
import { clipboardProps, prepareCopying } from './clipboard'
import { parseDocument } from './markup'

/** What the selected text is: the buttons of these are pressed. */
export interface Formats {
  bold: boolean
  underline: boolean
  highlight: boolean
  bulletList: boolean
  orderedList: boolean
}

function formatsIn({ doc, schema, selection, storedMarks }: EditorState): Formats {
  const { $from, from, to, empty } = selection
  const marks = storedMarks ?? $from.marks()
  const has = (name: string) => {
    const mark = schema.marks[name]!
    return empty ? !!mark.isInSet(marks) : doc.rangeHasMark(from, to, mark)
  }
  let list = ''
  for (let depth = $from.depth; depth > 0 && !list; depth--) {
    const { name } = $from.node(depth).type
    if (name.endsWith('List')) list = name
  }
  return {
    bold: has('bold'),
    underline: has('underline'),
    highlight: has('highlight'),
    bulletList: list === 'bulletList',
    orderedList: list === 'orderedList',
  }
}

interface EngineOptions {
  extensions: Extensions
  /** Read when the view is mounted. */
  content: () => string
  editorProps: EditorProps
  /** Runs before the first key can arrive. */
  onReady: (editor: Editor) => void
  onUpdate: (editor: Editor) => void
  onFocus: () => void
  onBlur: () => void
}

/** The text engine on an element of the view; absent before the view is there. */
export function useEngine(element: Readonly<ShallowRef<HTMLElement | null>>, options: EngineOptions) {
  const editor = shallowRef<Editor>()
  const formats = reactive<Formats>({
    bold: false,
    underline: false,
    highlight: false,
    bulletList: false,
    orderedList: false,
  })

  onMounted(() => {
    const engine = new Editor({
      element: null,
      extensions: options.extensions,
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
      onUpdate: () => options.onUpdate(engine),
      onFocus() {
        void prepareCopying()
        options.onFocus()
      },
      onBlur: options.onBlur,
      onTransaction: () => {
        Object.assign(formats, formatsIn(engine.state))
      },
    })
    engine.mount({ mount: element.value! })
    editor.value = engine
    options.onReady(engine)
  })
  onBeforeUnmount(() => editor.value?.destroy())

  return { editor, formats: readonly(formats) }
}

/** Puts another text in the place of the whole document; the user can take that back. */
export function replaceText({ state, view, schema }: Editor, html: string): void {
  view.dispatch(state.tr.replaceWith(0, state.doc.content.size, parseDocument(html, schema).content))
}

/** Begins the next memo: nothing can be undone beyond this point. */
export function startAnew({ state, view, schema }: Editor, content = Fragment.empty): void {
  const doc = schema.topNodeType.createAndFill(null, content)!
  const selection = Selection.atEnd(doc)
  view.updateState(EditorState.create({ doc, selection, plugins: state.plugins }))
}
