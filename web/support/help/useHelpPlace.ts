/** Where in the help centre the user is. With a history that stands in the address, else in memory. */
import { computed, shallowRef } from 'vue'
import { useRouter } from 'vue-router'
import { useQuery } from '@web/services'

export interface HelpPlace {
  /** None is the start. A document that a search has found keeps "search". */
  view?: 'search' | 'feedback' | 'myFeedback'
  docId?: number
  orderNo?: string
  keyword?: string
}

export type HelpMode = 'plain' | 'history' | 'standalone'

const VIEWS = ['search', 'feedback', 'myFeedback'] as const

function placeOfQuery(query: Record<string, string | undefined>, mode: HelpMode): HelpPlace {
  const named = query.view || (mode === 'standalone' ? query.source : undefined)
  const docId = Number.parseInt(query.doc_id ?? '', 10)
  return {
    view: VIEWS.find((view) => view === named),
    docId: Number.isNaN(docId) ? undefined : docId,
    orderNo: query.feedback_order_no || undefined,
    keyword: query.keyword || undefined,
  }
}

function parentOf({ view, docId, orderNo, keyword }: HelpPlace): HelpPlace {
  if (docId !== undefined) return view === 'search' ? { view, keyword } : {}
  return orderNo ? { view } : {}
}

export function useHelpPlace(mode: () => HelpMode) {
  const router = useRouter()
  const { query } = useQuery()
  const remembered = shallowRef<HelpPlace>({})
  const place = computed(() => (mode() === 'plain' ? remembered.value : placeOfQuery(query.value, mode())))

  function go(to: HelpPlace, { replace = false } = {}) {
    if (mode() === 'plain') return void (remembered.value = to)
    const { path, query: before } = router.currentRoute.value
    const own = {
      view: to.view,
      doc_id: to.docId,
      feedback_order_no: to.orderNo,
      keyword: to.keyword || undefined,
    }
    const source = mode() === 'history' ? 'feedback' : undefined
    void router.push({ path, query: { ...before, source, ...own }, replace })
  }

  /** The browser's own count includes pages of other sites. */
  const canGoBack = () => mode() !== 'plain' && Boolean(router.options.history.state.back)
  const back = () => (canGoBack() ? router.back() : go(parentOf(place.value), { replace: true }))

  return { place, go, back }
}
