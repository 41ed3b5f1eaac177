/** A new memo in the list of a tag begins with that tag. */
import { nextTick, watch } from 'vue'
import { storedTagPath } from '@web/data'
import type { KoEditorMethods } from '@web/editor'
import { useRootStore } from '@web/store'

const EMPTY = '<p></p>'
const TAG_LINE = /<p>#\S+ <\/p>/

const tagLine = (tag: string) => `<p>#${storedTagPath(tag)} </p>`

/** What the editor should hold once another tag is chosen. What the user wrote stays. */
export function withChosenTag(html: string, tag: string | null): string {
  const text = html === EMPTY ? '' : html
  if (tag) return text ? text.replace(TAG_LINE, () => tagLine(tag)) : tagLine(tag)
  return TAG_LINE.exec(text)?.[0] === text ? '' : text
}

/** Answers a function that puts the tag into an editor that has just become ready, or empty. */
export function useTagPrefill(editor: () => KoEditorMethods | null) {
  const root = useRootStore()
  async function addTagToEditor() {
    await nextTick()
    const engine = editor()?.editor
    if (!engine) return
    const html = engine.getHTML()
    const next = withChosenTag(html, root.chosenTag)
    if (next === (html === EMPTY ? '' : html)) return
    const wasFocused = engine.isFocused
    editor()?.prefill(next)
    engine.commands.setTextSelection(engine.state.doc.content.size)
    if (!wasFocused) engine.view.dom.blur()
  }
  watch(() => root.chosenTag, addTagToEditor)
  return addTagToEditor
}
