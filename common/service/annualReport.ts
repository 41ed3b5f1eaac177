/** The review of one year's writing, which the service composes. It is written in Chinese alone. */
export const REPORT_YEAR = 2025

export type ReportStatus = 'eligible' | 'reserved' | 'generating' | 'not_eligible' | 'completed'

export interface AnnualReportStatus {
  status: ReportStatus
  /** The day on which the account was made is the first. */
  days_since_register: number
}

export interface AnnualReport {
  memo_count: number
  /** Characters, without markup. */
  total_chars: number
  image_count: number
  voice_count: number
  /** Its content is HTML. */
  first_memo: { content: string; created_at: string }
  report_data: {
    quotes: { content: string }[]
    /** `insight` is HTML. */
    themes: { name: string; status: string; insight: string }[]
    surprises: { hook: string; highlight: string; reflection: string }[]
    /** Four letters: I or O, E or R, S or L, F or D. */
    persona: { code: string; evidences: string[] }
  }
}

export type AnnualReportData = AnnualReportStatus & AnnualReport
