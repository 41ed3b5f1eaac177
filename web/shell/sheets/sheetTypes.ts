import type { MemoRecord } from '@web/data'

/**
 * Every sheet, with the props that it opens with. A feature adds its own in its `feature.ts`:
 *
 *     declare module '@web/shell/sheets/sheetTypes' {
 *       interface Sheets { tag_sort: object }
 *     }
 *
 * Here stand those that the frame opens itself, for an address or a link.
 */
export interface Sheets {
  /** `initialTab` is a pane, with or without a section of it: "account", "data.export". */
  settings: { initialTab?: string }
  shortcuts: object
  /** `type` says why it opens: for the memos related to this one, those it quotes, or those quoting it. */
  memo_detail: { memoId: string; type?: string; zIndex?: number }
  /** The memo with its annotations, in place of its detail on a narrow page. */
  memo_thread: { memoId: string; zIndex?: number }
  memo_share: { memo: MemoRecord; zIndex?: number }
  /** `day` is "YYYY-MM-DD". */
  summary: { day?: string }
  daily_review: object
  /** `slug` is the memo to begin with; without it chance picks one. */
  random_walk: { slug?: string }
  cognitive_map: object
  annual_report: object
  notifications: object
  notion_sync: object
  agent_weixin: { initialPage?: string; initialTab?: string }
  agent_weixin_intro: { source?: string }
  insight_history: { focusTaskId?: string }
  help_center: { syncHistory?: boolean; docId?: number }
  feedback: object
  myFeedback: object
}

export type SheetType = keyof Sheets
