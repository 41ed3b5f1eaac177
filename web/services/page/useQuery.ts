import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { mergeQuery } from '../address/query'

/** The parameters of the page's address and of its route; where both have one, the route's counts. */
export function useQuery() {
  const route = useRoute()
  return { query: computed(() => mergeQuery(location.href, route.query)) }
}
