/** What pages and service tell each other about the AI memory. */

/** The phases of an extraction, in their order. Before them it is "none", after them "completed" or "failed". */
export const MEMORY_PHASES = ['pending', 'loading', 'extracting', 'merging'] as const

/** The user's profile and the memory, as Markdown. */
export interface MemoryDocs {
  user_md: string
  memory_md: string
}

export interface MemoryColdstartStatus extends Partial<MemoryDocs> {
  status?: string
  memo_count?: number | null
  memory_count?: number | null
  batch_completed?: number
  batch_total?: number
  error_message?: string
  /** Questions that arise from the memory. */
  questions?: string[]
  attempt_id?: string | number
}

export type MemoryColdstartRequest = {
  /** Makes the memory anew although there is one. */
  force: boolean
  begin_at?: string
  end_at?: string
  tags?: string[]
}

/** One fragment of the memory. */
export interface MemoryItem {
  id: number | string
  content: string
  /** "trait", "fact" or "event" */
  type: string
  kind: string
  /** How many memos speak for it. */
  evidence_count: number
}
