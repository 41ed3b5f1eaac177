/**
 * One insight as it streams: running -> completed | failed.
 *
 * The task is the service's and goes on without a reader. When the view goes away the stream is still read to its
 * end, so that the sidebar's dot is right, but the insight stays unseen.
 */
import { onScopeDispose, reactive } from 'vue'
import type { InsightDelta, InsightReferenceMemo, InsightTaskRequest } from '@common/insight/records'
import { translate } from '@web/shell/i18n'
import { useMemoInsightStore } from '../store/memoInsight'
import { readTaskStream, type TaskEvent, type TaskStream } from './readTaskStream'
import { startInsightTask } from './startInsightTask'
import type { Step } from './step'

/** The first step stays long enough to be read. What arrives meanwhile waits, in its order. */
const STEP_FLOOR_MS = 1000

const beginning = () => ({
  status: 'running' as 'running' | 'completed' | 'failed',
  step: {
    id: 'start',
    title: translate('components.memoInsight.modal.step3.title'),
    icon: null,
    content: '',
    enableTyping: true,
  } as Step,
  taskId: '',
  chatId: '',
  insightContent: '',
  referenceMemos: [] as InsightReferenceMemo[],
})

export type InsightRun = ReturnType<typeof beginning>

function applyDelta(run: InsightRun, delta: InsightDelta) {
  const { step } = run
  if (delta.insight_progress?.message) step.title = delta.insight_progress.message
  else if (!run.insightContent) step.title = translate('components.memoInsight.modal.step1.title')
  if (Array.isArray(delta.reference_memos)) run.referenceMemos = delta.reference_memos
  if (delta.reasoning_content) step.content += delta.reasoning_content
  if (!delta.content) return
  run.insightContent += delta.content
  const title = translate('components.memoInsight.modal.step2.complete.title')
  Object.assign(step, { title, icon: 'complete', isCollapsed: true })
}

function complete(run: InsightRun, elapsedMs: number) {
  const second = (elapsedMs / 1000).toFixed(2)
  const title = translate('components.memoInsight.modal.step1.complete.content', { second })
  Object.assign(run.step, { title, icon: 'complete', enableTyping: false })
  run.status = 'completed'
}

function fail(run: InsightRun, message: string) {
  const title = message || translate('components.memoInsight.modal.error.title')
  Object.assign(run.step, { title, icon: 'finishError', enableTyping: false })
  run.status = 'failed'
}

export function useInsightExecution() {
  const store = useMemoInsightStore()
  const run = reactive(beginning())
  let stream: TaskStream | undefined
  let floor: ReturnType<typeof setTimeout> | undefined
  let isWatched = true

  function apply(event: TaskEvent, elapsedMs: number) {
    if (event.kind === 'delta') {
      run.chatId = event.chatId || run.chatId
      return applyDelta(run, event.delta)
    }
    if (event.kind === 'done') complete(run, elapsedMs)
    else
      fail(
        run,
        event.kind === 'error' ? event.message : translate('components.memoInsight.modal.error.interrupted'),
      )
    if (event.kind === 'done' && isWatched && run.taskId) void store.markTaskViewed(run.taskId)
    else void store.fetchTaskStatus()
  }

  let held: (() => void)[] | null = null
  function release() {
    clearTimeout(floor)
    held?.forEach((step) => step())
    held = null
  }

  /** Shows a task that exists. A stream that was open before is dropped, with all that it had still to say. */
  function startInsightSSE({ stream_url, task_id }: { stream_url: string; task_id: string }) {
    stream?.close()
    clearTimeout(floor)
    Object.assign(run, beginning(), { taskId: task_id })
    const startedAt = Date.now()
    held = isWatched ? [] : null
    if (held) floor = setTimeout(release, STEP_FLOOR_MS)
    stream = readTaskStream(stream_url, (event) => {
      const elapsedMs = Date.now() - startedAt
      if (held) held.push(() => apply(event, elapsedMs))
      else apply(event, elapsedMs)
    })
    if (!isWatched) stream.detach()
  }

  /** Makes a task and shows it. False when there is none; the user has been told why. */
  async function runInsight(request: InsightTaskRequest): Promise<boolean> {
    const start = await startInsightTask(request)
    if (start.ok) startInsightSSE(start)
    return start.ok
  }

  /** Nobody is looking any more. With `closes`, somebody else sees to the task's status. */
  function stopInsightSSE({ closes = false } = {}) {
    isWatched = false
    release()
    if (closes) stream?.close()
    else stream?.detach()
  }

  onScopeDispose(stopInsightSSE)
  return { run, runInsight, startInsightSSE, stopInsightSSE }
}
