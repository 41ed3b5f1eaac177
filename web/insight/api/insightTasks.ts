/*
 * Asks the service for insight tasks and their history, and brings its answers into one shape. The
 * request functions hand back the outcome as it came; a caller checks its kind first and then
 * passes the data to the matching normalizer. The normalizers for the status and the history send
 * each entry through the one for a single task, and drop entries that aren't records. None of them
 * throws on a missing or null answer.
 */
import { isRecord } from '@common/checks'
import { ServiceCode } from '@common/service/answer'
import type { InsightReferenceMemo, InsightTaskRequest } from '@common/insight/records'
import { ApiClient, servicePath, type Outcome } from '@web/services'

/** One insight that the service is writing or has written. Older answers name its fields in other ways. */
export interface InsightTask {
  task_id: string
  /** "running", "completed" or "failed" */
  status: string
  viewed: boolean
  title: string
  formatted_title: string
  template_name: string
  created_at: string
  chat_id?: string
  insight_id?: string | number
  memo_slug?: string
  source?: string
  template_id?: number
  /** While it runs. */
  stream_url?: string
  /** The report, as Markdown with references. */
  content?: string
  /** The reasoning that led to it. */
  think?: string
  ref_slugs?: InsightReferenceMemo[]
  /**
   * Fields not named above are kept too, since normalizing begins with a copy of the raw record.
   */
  [field: string]: unknown
}

export interface InsightTaskStatus {
  running_tasks: InsightTask[]
  unviewed_tasks: InsightTask[]
  failed_tasks: InsightTask[]
  /** How many the service writes at the same time. */
  running_limit: number
  latest_task: InsightTask | null
}

export interface InsightHistoryPage {
  history: InsightTask[]
  has_more: boolean
  page: number
  total: number
}

export interface HistoryQuery {
  page?: number
  page_size?: number
  limit?: number
  source?: string
}

export const HISTORY_PAGE_SIZE = 20

export interface StartedTask {
  task_id: string | number
  stream_url: string
  status?: string
}

export const postInsightTask = (task: InsightTaskRequest) =>
  ApiClient.callInsightV2<StartedTask>('POST', '/memo/insight/tasks', { ...task })

/** Asked in the background, so it never disturbs. */
export const fetchInsightTaskStatus = () =>
  ApiClient.callInsightV2('GET', '/memo/insight/tasks/status', {}, { silent: true })

/**
 * `page_size` goes before `limit`, and the default size applies where neither is given. An empty
 * `source` is passed as undefined, not as an empty text.
 */
export const fetchInsightHistory = (
  { page = 1, page_size, limit, source }: HistoryQuery = {},
  { silent = false } = {},
) =>
  ApiClient.callInsightV2(
    'GET',
    '/memo/insight/history',
    { page, page_size: page_size ?? limit ?? HISTORY_PAGE_SIZE, source: source || undefined },
    { silent },
  )

/** Reading a task marks it as seen, unless told otherwise. */
export const fetchInsightTask = (id: string, { mark_viewed = true } = {}) =>
  ApiClient.callInsightV2(
    'GET',
    servicePath`/memo/insight/tasks/${id}`,
    mark_viewed ? {} : { mark_viewed: 'false' },
  )

export const postInsightTaskViewed = (id: string) =>
  ApiClient.callInsightV2('POST', servicePath`/memo/insight/tasks/${id}/viewed`)

/** The id "clear" stands for all. */
export const deleteInsight = (id: string, source?: string) =>
  ApiClient.delete(servicePath`/memo/insight/${id}`, { source })

/**
 * Takes the first truthy candidate, so null, 0 and an empty text are passed over. The cast
 * converts nothing: a number stays a number, which is why the task id also goes through String().
 */
const textOf = (...candidates: unknown[]) => (candidates.find(Boolean) ?? '') as string
/**
 * The first array wins even if it is empty: an empty `history` hides a filled `items`.
 */
const listOf = (...candidates: unknown[]) => candidates.find(Array.isArray) as unknown[] | undefined

export function normalizeInsightTask(raw: unknown): InsightTask | null {
  if (!isRecord(raw)) return null
  // A single sign of being unviewed outweighs a field that says otherwise. Without any sign the
  // task counts as seen.
  const isUnviewed =
    raw.viewed === false ||
    raw.is_viewed === false ||
    raw.result_viewed === false ||
    raw.view_status === 'unviewed'
  // The copy has to come first, or the raw fields would overwrite the normalized ones. The two
  // titles stand in for each other only when one is null or absent; an empty title stays empty.
  return {
    ...raw,
    task_id: String(textOf(raw.task_id, raw.id, raw.chat_id)),
    status: textOf(raw.status, 'completed'),
    viewed: !isUnviewed,
    title: (raw.title as string | null) ?? textOf(raw.formatted_title),
    formatted_title: (raw.formatted_title as string | null) ?? textOf(raw.title),
    template_name: textOf(raw.template_name, raw.template_title, raw.perspective_name),
    created_at: textOf(raw.created_at),
  }
}

const normalizeTasks = (tasks: unknown[] = []) =>
  tasks.map(normalizeInsightTask).filter((task) => task !== null)

export function normalizeInsightTaskStatus(raw: unknown): InsightTaskStatus {
  const status = isRecord(raw) ? raw : {}
  // A limit that is zero, negative or not a number gives way to 3.
  const limit = status.running_limit
  return {
    running_tasks: normalizeTasks(listOf(status.running_tasks, status.running)),
    unviewed_tasks: normalizeTasks(listOf(status.unviewed_tasks, status.unviewed)),
    failed_tasks: normalizeTasks(listOf(status.failed_tasks, status.failed)),
    running_limit: typeof limit === 'number' && limit > 0 ? limit : 3,
    latest_task: normalizeInsightTask(status.latest_task),
  }
}

export function normalizeInsightHistory(raw: unknown): InsightHistoryPage {
  if (!isRecord(raw)) return { history: [], has_more: false, page: 1, total: 0 }
  const history = normalizeTasks(listOf(raw.history, raw.items, raw.list))
  const page = Number(raw.page ?? raw.current_page ?? 1)
  // Counts up to the end of this page, whatever the list really holds: page 2 of 20 gives 40, so a
  // total of 45 means more and a total of 40 does not.
  const shown = page * Number(raw.limit ?? raw.page_size ?? HISTORY_PAGE_SIZE)
  // An empty page counts as the end, so a total that is too high can't keep promising more. An
  // explicit flag from the service still wins below.
  const isMoreCounted = typeof raw.total === 'number' && history.length > 0 && shown < raw.total
  return {
    history,
    page,
    has_more: raw.has_more === true || raw.has_next === true || isMoreCounted,
    total: Number(raw.total ?? history.length),
  }
}

/** Whether the service won't begin another insight because one is being written. */
export const isInsightInProgress = (outcome: Outcome): boolean =>
  outcome.kind === 'refused' &&
  (outcome.code === ServiceCode.insightRunning || /正在生成|稍后再试|进行中的洞察/.test(outcome.message))
