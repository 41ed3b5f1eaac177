/** The cognitive map as the service sends it. Positions are in map units, with y downwards. */
export const RUNNING_STATUSES = [
  'pending',
  'loading_memos',
  'loading_embeddings',
  'reducing',
  'densitying',
  'naming_peaks',
] as const
export type RunningStatus = (typeof RUNNING_STATUSES)[number]

export interface CognitiveMapPoint {
  memo_id?: number
  slug: string
  x: number
  y: number
  /** "YYYY-MM-DD" on the user's clock. */
  date: string
}

export interface CognitiveMapPeak {
  x: number
  y: number
  name: string
  density: number
}

export interface SentContour {
  points: [number, number][]
  level_index?: number
  level?: number
}

export interface CognitiveMapResult {
  status?: RunningStatus | 'none' | 'skipped' | 'failed' | 'completed'
  can_update?: boolean
  skipped_reason?: string
  error_message?: string
  points?: CognitiveMapPoint[]
  contours?: SentContour[]
  peaks?: CognitiveMapPeak[]
  share_stats?: Record<string, unknown>
  shareStats?: Record<string, unknown>
  title?: string
  spread?: number
}
