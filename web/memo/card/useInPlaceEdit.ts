/** Lets a card change into the editor of its memo, and back. */
import { shallowRef } from 'vue'
import { draftOf } from '@web/content/text/memoDrafts'
import type { MemoRecord } from '@web/data'
import type { ClickRelPos, KoEditorProps } from '@web/editor'

export const loadEditor = async () => (await import('@web/editor')).KoEditor

/** Where in the text the click was that began the editing, so that the caret goes there. */
export function clickInText(event: MouseEvent | undefined, text: Element | null): ClickRelPos | undefined {
  if (!event || !text) return undefined
  const { left, top } = text.getBoundingClientRect()
  const { clientX, clientY } = event
  const paragraphs = [...text.querySelectorAll('p')]
  const index = paragraphs.findIndex((paragraph) => paragraph.contains(event.target as Node))
  const paragraph =
    index < 0 ? undefined : { index, relY: paragraphs[index]!.getBoundingClientRect().top - top }
  return { relX: clientX - left, relY: clientY - top, clientX, clientY, paragraph }
}

export function useInPlaceEdit() {
  /** What the editor begins with; null while the card shows the memo. */
  const editing = shallowRef<KoEditorProps | null>(null)

  /** Answers whether the memo is being edited now. */
  async function begin(memo: MemoRecord, clickRelPos: ClickRelPos | undefined): Promise<boolean> {
    // The memo stays in sight until the editor can take its place.
    const { beginEdit } = await import('@web/editor')
    const edit = await beginEdit(memo)
    if (!edit) return false
    const showsClickedText = edit.initContent === memo.content && draftOf(memo) === null
    editing.value = {
      ...edit,
      autoFocus: true,
      clickRelPos: showsClickedText ? clickRelPos : undefined,
    }
    return true
  }

  return { editing, begin, end: () => void (editing.value = null) }
}
