/** What pages and service tell each other about insights. */
import type { InsightScope } from './scope'

export interface PerspectiveTexts {
  title: string
  desc: string
  prompt: string
}

/** A perspective: what to ask of the memos, and of which. Older answers name its texts in other ways. */
export interface InsightTemplate extends Partial<PerspectiveTexts> {
  id: number
  name?: string
  description?: string
  content?: string
  icon?: string
  color_key?: string
  color?: string
  is_new?: boolean
  scope?: InsightScope
  /** The user has saved a scope for it. Until then its card opens the settings. */
  scope_confirmed?: boolean
  creator_name?: string
  created_at?: string
}

export const INSIGHT_CATEGORY_IDS = { recent: -1, featured: -2, custom: -3 } as const

/** One tab of the insight home. */
export interface InsightHomeGroup {
  category_id: number
  category: string
  category_name: string
  templates: InsightTemplate[]
}

export interface InsightTaskRequest {
  source: string
  /** "home": the service reads the scope that it keeps with the template. */
  entry?: 'home'
  template_id?: number
  timezone?: string
  memo_slugs?: string[]
  search_keyword?: string
  begin_at?: string | null
  end_at?: string | null
  tags?: string[]
  prompt_version?: string
}

/** The memo that a report means by "[MEMO](3)". */
export interface InsightReferenceMemo {
  index_number: number
  slug: string
}

export interface InsightDelta {
  content?: string
  reasoning_content?: string
  insight_progress?: { message?: string }
  /** All of them so far. */
  reference_memos?: InsightReferenceMemo[]
}

/** One message of a task's stream, which ends with "[DONE]" or with an event "error". */
export interface InsightStreamChunk {
  /** The insight's chat id. */
  id?: string
  choices?: { delta?: InsightDelta }[]
}
