/*
 * Registers insights with the shell: sheets, places, a draft prefix, entries in the memo menus and
 * a row in the sidebar. The module declarations tell the shell's types what each sheet and place
 * is given, and the definition at the end says how it loads. Components come through dynamic
 * imports, so registering the feature doesn't load them. Sheets that show or start insights have a
 * check in `mayOpen`, and they are closed again when AI is disabled.
 */
import type { InsightTemplate } from '@common/insight/records'
import type { MemoRecord } from '@web/data'
import { eventBus, eventTracker } from '@web/services'
import { isAiEnabled, passAiGate, passAiSwitch } from '@web/shell/ai'
import { defineFeature, type MenuCard } from '@web/shell/features'
import { leaveFilters } from '@web/shell/home/homeCommands'
import { closeSheet, openSheet } from '@web/shell/sheets'
import type { ContinuedInsight } from './followup/continuation'
import type { MemoInsightInput } from './memo/memoInsightRequest'

/**
 * These names merge into the shell's own interface. Each needs its loader under `sheets` below, so
 * change both together.
 */
declare module '@web/shell/sheets/sheetTypes' {
  interface Sheets {
    /** `draft` is the key of an unsaved perspective, with which it then begins. */
    insight: { draft?: string }
    /** `focusTaskId` is the task id or the chat id of the entry to show. */
    insight_history: { focusTaskId?: string }
    insight_tag_filter: object
    insight_continue_intro: ContinuedInsight
    insight_template_info: { template?: InsightTemplate; isEdit?: boolean }
    /** A bare list is a memo with its related ones. */
    memo_insight: { data: MemoInsightInput | readonly string[] }
  }
}

declare module '@web/shell/features' {
  interface Places {
    /** Over a memo and its related ones, the memo first. */
    'memo.related-insight': { slugs: readonly string[] }
    /** Floats over what an AI search has found. */
    'search.ai-results': { slugs: string[]; question: string }
  }
}

/**
 * The sheets to close when AI is disabled. They are those with a `mayOpen` check; a new sheet with
 * such a check belongs here too.
 */
const SHEETS_OF_RUNS = ['insight', 'memo_insight', 'insight_history', 'insight_continue_intro'] as const

const pill = { load: () => import('./memo/InsightPlane.vue') }

/**
 * The same entry serves both memo lists. They differ in its order and in the source that is passed
 * on with a click.
 */
const cardEntry = (order: number, source: 'menu' | 'slide') => ({
  text: 'memoDetail.insight',
  icon: 'circle-dot',
  order,
  isShown: () => isAiEnabled(),
  // A card in review reports "review", whichever list the entry was chosen from.
  run: async (memo: MemoRecord, card?: MenuCard) =>
    (await import('./memo/openMemoInsight')).handleMemoInsightClick(memo, card?.isReview ? 'review' : source),
})

/**
 * The store is switched to the history before the sheet opens, which therefore waits until the
 * store's module has loaded.
 */
async function showHistory() {
  const { useMemoInsightStore } = await import('./store/memoInsight')
  useMemoInsightStore().toggleHistory(true)
  openSheet('insight_history')
}

export default defineFeature({
  start() {
    eventBus.on('aiMaster:disabled', () => SHEETS_OF_RUNS.forEach(closeSheet))
  },
  sheets: {
    insight: { load: () => import('./perspective/InsightSheet.vue'), mayOpen: passAiGate },
    insight_history: { load: () => import('./history/InsightHistorySheet.vue'), mayOpen: passAiSwitch },
    insight_continue_intro: {
      load: () => import('./followup/InsightContinueIntroSheet.vue'),
      mayOpen: passAiSwitch,
    },
    insight_tag_filter: { load: () => import('./perspective/InsightTagFilterSheet.vue') },
    insight_template_info: { load: () => import('./perspective/InsightTemplateInfoSheet.vue') },
    memo_insight: { load: () => import('./memo/MemoInsightSheet.vue'), mayOpen: passAiGate, staysOpen: true },
  },
  drafts: { 'draft:perspective:': { resume: (draft) => openSheet('insight', { draft }) } },
  places: {
    'home.overlay': { load: () => import('./memo/SingleMemoInsightPopupManager.vue') },
    'memo.related-insight': pill,
    'search.ai-results': pill,
  },
  menuEntries: { memo: [cardEntry(140, 'menu')], memoShortcuts: [cardEntry(10, 'slide')] },
  sidebarRows: {
    rarode: {
      text: 'sidebar.insight',
      icon: 'circle-dot',
      order: 30,
      isShown: isAiEnabled,
      mark: () => import('./SidebarMark.vue'),
      menu: [{ text: 'components.sheetPages.insightHistory.title', icon: 'history', run: showHistory }],
      // The click is tracked before the sheet is asked for, so it counts even if `passAiGate` then
      // keeps the sheet shut.
      run() {
        eventTracker.track('left_nav_ai_insight')
        leaveFilters()
        openSheet('insight')
      },
    },
  },
})
