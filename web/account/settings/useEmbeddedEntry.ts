import { computed } from 'vue'
import { useQuery } from '@web/services'

/** Whether the phone app opened the page only to show the dialog of one of these sources. */
export function useEmbeddedEntry(sources: readonly unknown[]) {
  const { query } = useQuery()
  const embedded = computed(() => {
    const { dialog, hide_menu, source } = query.value
    return dialog === '1' && hide_menu === '1' && sources.includes(source)
  })
  return { embedded }
}
