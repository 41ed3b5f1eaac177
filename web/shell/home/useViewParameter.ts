import { computed, type WritableComputedRef } from 'vue'
import { useRouter } from 'vue-router'
import { useQuery } from '@web/services'

/**
 * A parameter of the address that belongs to the main view: `const month = useViewParameter('month')`. It follows
 * the user back and forward, and goes when they choose something else to see. Setting it makes no step in the
 * history; `applyFilters({ parameters })` does.
 */
export function useViewParameter(name: string): WritableComputedRef<string | null> {
  const router = useRouter()
  const { query } = useQuery()
  return computed({
    get() {
      const value = [query.value[name]].flat().at(-1)
      return typeof value === 'string' && value ? value : null
    },
    set: (value) =>
      void router.replace({ query: { ...router.currentRoute.value.query, [name]: value ?? undefined } }),
  })
}
