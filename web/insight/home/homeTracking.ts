import { onBeforeUnmount, watchPostEffect, type ShallowRef } from 'vue'
import { eventTracker } from '@web/services'
import { useInsightTemplateStore } from '../store/insightTemplate'

/** Counts an event once for each key, for as long as the sheet is open: its home comes and goes meanwhile. */
export type TrackOnce = (
  key: string,
  event: string,
  properties: Parameters<typeof eventTracker.track>[1],
) => void

export function createTrackOnce(): TrackOnce {
  const tracked = new Set<string>()
  return (key, event, properties) => {
    if (!tracked.has(key)) eventTracker.track(event, properties)
    tracked.add(key)
  }
}

/** Counts the cards of which at least half was seen. The grid's children stand in the order of the templates. */
export function useCardViews(grid: Readonly<ShallowRef<HTMLElement | null>>, trackOnce: TrackOnce): void {
  const store = useInsightTemplateStore()
  let observer: IntersectionObserver | undefined
  watchPostEffect(() => {
    observer?.disconnect()
    if (store.homeLoading || !store.activeHomeGroup || !grid.value) return
    const { category_id, templates } = store.activeHomeGroup
    const cards = [...grid.value.children].slice(0, templates.length)
    observer = new IntersectionObserver(
      (entries) => {
        for (const { target } of entries.filter(({ intersectionRatio }) => intersectionRatio >= 0.5)) {
          const { id, is_new } = templates[cards.indexOf(target)]!
          const card = { template_id: id, category_id, is_new: !!is_new }
          trackOnce(`${category_id}:${id}`, 'ai_insight_perspective_card_view', card)
        }
      },
      { threshold: 0.5 },
    )
    for (const card of cards) observer.observe(card)
  })
  onBeforeUnmount(() => observer?.disconnect())
}
