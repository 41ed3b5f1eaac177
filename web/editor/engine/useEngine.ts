import { type Editor, isMarkActive } from '@tiptap/core'
import type { EditorState } from '@tiptap/pm/state'
import { onBeforeUnmount, onMounted, reactive, readonly, type ShallowRef, shallowRef } from 'vue'
import { createEngine, type EngineOptions } from './createEngine'

/** What the selected text is: the buttons of these are pressed. */
export interface Formats {
  bold: boolean
  underline: boolean
  highlight: boolean
  bulletList: boolean
  orderedList: boolean
}

function formatsIn(state: EditorState): Formats {
  const { $from } = state.selection
  let list = ''
  for (let depth = $from.depth; depth > 0 && !list; depth--) {
    const { name } = $from.node(depth).type
    if (name.endsWith('List')) list = name
  }
  return {
    bold: isMarkActive(state, 'bold'),
    underline: isMarkActive(state, 'underline'),
    highlight: isMarkActive(state, 'highlight'),
    bulletList: list === 'bulletList',
    orderedList: list === 'orderedList',
  }
}

/** The text engine on an element of the view; absent before the view is there. */
export function useEngine(
  element: Readonly<ShallowRef<HTMLElement | null>>,
  options: EngineOptions & { onReady: (editor: Editor) => void },
) {
  const editor = shallowRef<Editor>()
  const formats = reactive<Formats>({
    bold: false,
    underline: false,
    highlight: false,
    bulletList: false,
    orderedList: false,
  })

  onMounted(() => {
    const engine = createEngine({
      ...options,
      onTransaction: ({ state }) => void Object.assign(formats, formatsIn(state)),
    })
    engine.mount({ mount: element.value! })
    editor.value = engine
    options.onReady(engine)
  })
  onBeforeUnmount(() => editor.value?.destroy())

  return { editor, formats: readonly(formats) }
}
