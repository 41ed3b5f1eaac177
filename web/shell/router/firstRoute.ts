import type { LocationQuery, Router } from 'vue-router'
import { useRootStore } from '@web/store'

const textOf = (value: LocationQuery[string] | undefined) =>
  ((Array.isArray(value) ? value.at(-1) : value) ?? '').trim()

/** What the address with which the page was opened asks for: a tag to show, or a memo to open. */
export function adoptFirstRoute(router: Router): void {
  const stop = router.beforeResolve(({ query }) => {
    stop()
    const root = useRootStore()
    root.setIsOpenMemo(textOf(query.memo_id) !== '')
    const tag = textOf(query.tag)
    if (!tag) return
    const isPinned = textOf(query.pin) !== ''
    root.setSelectedTag(isPinned ? null : tag)
    root.setPinnedSelectedTag(isPinned ? tag : null)
  })
}
