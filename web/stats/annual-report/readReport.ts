import { isRecord } from '@common/checks'
import type { AnnualReportData, ReportStatus } from '@common/service/annualReport'

const STATUSES: readonly ReportStatus[] = ['reserved', 'generating', 'not_eligible', 'completed']

const recordOf = (value: unknown) => (isRecord(value) ? value : {})
const numberOf = (value: unknown) => (typeof value === 'number' ? value : 0)
const textOf = (value: unknown) => (typeof value === 'string' ? value : '')
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

const textsOf = <Name extends string>(value: unknown, ...names: Name[]) =>
  Object.fromEntries(names.map((name) => [name, textOf(recordOf(value)[name])])) as Record<Name, string>

export const statusOf = (data: unknown): ReportStatus =>
  STATUSES.find((status) => status === recordOf(data).status) ?? 'eligible'

/** The report in an answer, with whatever it lacks left empty. Null while there is none yet. */
export function readReport(data: unknown): AnnualReportData | null {
  if (!isRecord(data) || !isRecord(data.report_data)) return null
  const { quotes, themes, surprises, persona } = data.report_data
  return {
    status: statusOf(data),
    days_since_register: numberOf(data.days_since_register),
    memo_count: numberOf(data.memo_count),
    total_chars: numberOf(data.total_chars),
    image_count: numberOf(data.image_count),
    voice_count: numberOf(data.voice_count),
    first_memo: textsOf(data.first_memo, 'content', 'created_at'),
    report_data: {
      quotes: listOf(quotes).map((quote) => textsOf(quote, 'content')),
      themes: listOf(themes).map((theme) => textsOf(theme, 'name', 'status', 'insight')),
      surprises: listOf(surprises).map((surprise) => textsOf(surprise, 'hook', 'highlight', 'reflection')),
      persona: { ...textsOf(persona, 'code'), evidences: listOf(recordOf(persona).evidences).map(textOf) },
    },
  }
}
