/*
 * Turns the memos chosen for an insight into a task request, adding days, tags and template from
 * the stores unless the source is "memo".
 */
import type { InsightTaskRequest } from '@common/insight/records'
import { daysOfRange, useInsightStore } from '../store/insight'
import { useInsightTemplateStore } from '../store/insightTemplate'

export interface MemoInsightInput {
  slugs: readonly string[]
  /** "memo", "search" or "recommended" */
  source: string
  search_keyword?: string
  /** With both, that task is shown and none is made. */
  task_id?: string
  stream_url?: string
}

export function requestOf({ slugs, source, search_keyword = '' }: MemoInsightInput): InsightTaskRequest {
  const memo_slugs = [...slugs]
  if (source === 'memo') return { memo_slugs, source, template_id: 0 }
  const { setting } = useInsightStore()
  // A named range is turned into days at each request, while two fixed dates, "none" and "custom"
  // are passed on from the settings as they stand.
  const followsRange =
    !(setting.startDate && setting.endDate) && !['none', 'custom'].includes(setting.dateRange)
  const { startDate, endDate } = followsRange ? daysOfRange(setting.dateRange) : setting
  return {
    memo_slugs,
    source,
    search_keyword,
    begin_at: startDate,
    end_at: endDate,
    tags: [...setting.containTags],
    prompt_version: 'v3',
    ...(source !== 'recommended' && { template_id: useInsightTemplateStore().currentTemplate?.id ?? 0 }),
  }
}
