import { computed } from 'vue'
import { useRoute } from 'vue-router'

/** The parameters that one of the agent's pages hands on to the next. Tokens stay out of the history. */
export function useOnwardQuery() {
  const route = useRoute()
  return computed(() => ({ ...route.query, token: undefined, refresh_token: undefined }))
}
