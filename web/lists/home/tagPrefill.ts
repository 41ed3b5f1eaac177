/** A new memo in the list of a tag begins with that tag. */
import { watch } from 'vue'
import { storedTagPath } from '@web/data'
import type { KoEditorMethods } from '@web/editor'
import { useRootStore } from '@web/store'

export function useTagPrefill(editor: () => KoEditorMethods | null) {
  const root = useRootStore()
  watch(
    [() => editor()?.editor, () => root.chosenTag],
    ([, tag]) => editor()?.beginWith(tag ? `<p>#${storedTagPath(tag)} </p>` : ''),
    { flush: 'post' },
  )
}
