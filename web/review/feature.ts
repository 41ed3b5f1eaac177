import type { MemoRecord } from '@web/data'
import { eventTracker } from '@web/services'
import { passAiGate } from '@web/shell/ai'
import { defineFeature, type MenuCard } from '@web/shell/features'
import { leaveFilters, openThread } from '@web/shell/home/homeCommands'
import { openSheet } from '@web/shell/sheets'
import { useRootStore } from '@web/store'
import { hasRelatedMemos } from './relatedSwitch'

const relatedEntry = (order: number, tabOf: (memo: MemoRecord) => string) => ({
  text: 'memoDetail.tab.recommend',
  icon: 'related',
  order,
  isShown: hasRelatedMemos,
  run(memo: MemoRecord, card?: MenuCard) {
    const type = tabOf(memo)
    if (card?.isReview && type === 'zivo') eventTracker.track('daily_review_related_note_click')
    openThread(memo.slug, { type })
  },
})

function tabFromMenu({ linked_memos, backlinked_memos }: MemoRecord) {
  eventTracker.track('memo_related_view')
  if (backlinked_memos?.length) return 'quoted'
  return linked_memos?.length ? 'quote' : 'zivo'
}

/** A narrow page has no room for related memos beside the memo. */
const hasRelatedShortcut = () => hasRelatedMemos() && !useRootStore().is_mobile

/** Stands in for the shortcut to the related memos, so that a memo can always be opened by itself. */
const detailShortcut = {
  text: 'components.Memo.thread',
  icon: 'expand',
  order: 20,
  isShown: () => !hasRelatedShortcut(),
  run({ slug, linked_memos, backlinked_memos }: MemoRecord) {
    const view = (linked_memos?.length && 'quote') || (backlinked_memos?.length && 'quoted') || ''
    openThread(slug, { type: useRootStore().is_mobile ? 'detail' : view })
  },
}

export default defineFeature({
  routes: [
    {
      path: '/zivo',
      name: 'zivo',
      component: () => import('./application/Zivo.vue'),
      meta: { requireAuth: true },
    },
  ],
  places: { 'home.overlay': { load: () => import('./daily/reviewOffer') } },
  mainViews: { notify: () => import('./page/Notify.vue') },
  sheets: {
    daily_review: { load: () => import('./daily/DailyReviewSheet.vue') },
    memo_detail: { load: () => import('./detail/MemoDetailSheet.vue'), staysOpen: true },
    memo_thread: { load: () => import('./detail/Thread.vue'), staysOpen: true },
    random_walk: {
      load: () => import('./walk/RandomWalk.vue'),
      mayOpen: async () => (await passAiGate('deeplink')) && hasRelatedMemos(),
    },
  },
  settingsPanes: { review: { load: () => import('./rule/ReviewPane.vue') } },
  menuEntries: {
    memo: [relatedEntry(150, tabFromMenu)],
    memoShortcuts: [{ ...relatedEntry(20, () => 'zivo'), isShown: hasRelatedShortcut }, detailShortcut],
  },
  sidebarRows: {
    daily_review: {
      text: 'sidebar.daily_notify',
      icon: 'daily',
      order: 20,
      source: 'notify',
      run() {
        eventTracker.track('left_nav_review')
        leaveFilters()
        openSheet('daily_review')
      },
    },
    random: {
      text: 'sidebar.random_walk',
      icon: 'randomStep',
      order: 40,
      isShown: hasRelatedMemos,
      run() {
        eventTracker.track('left_nav_random_walk')
        openSheet('random_walk')
      },
    },
  },
})
