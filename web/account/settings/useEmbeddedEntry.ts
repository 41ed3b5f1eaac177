import { computed } from 'vue'
import { isInPhoneApp } from '@web/kit/sheet/phoneApp'
import { useQuery } from '@web/services'

/** Whether the phone app opened the page only to show the dialog of one of these sources. */
export function useEmbeddedEntry(sources: readonly unknown[]) {
  const { query } = useQuery()
  const embedded = computed(() => {
    const { dialog, source } = query.value
    return dialog === '1' && isInPhoneApp() && sources.includes(source)
  })
  return { embedded }
}
