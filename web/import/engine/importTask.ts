/** Hands the service a CSV file, and follows its work. */
import { type CsvRow, writeCsv } from '@common/import/csv'
import { CSV_IMPORT_TERMINAL_STATUSES, type MemoImportTask } from '@common/import/task'
import { ApiClient, dataOf, servicePath } from '@web/services'
import { sleep } from '@web/services/pacing'

const createMemoImport = (content: Blob, name: string) =>
  ApiClient.callMemoVersionsV2<MemoImportTask>(
    'POST',
    '/memo/imports',
    {},
    { silent: 'failures', file: { content, name } },
  )

const getMemoImport = (id: string | number) =>
  ApiClient.callMemoVersionsV2<MemoImportTask>(
    'GET',
    servicePath`/memo/imports/${id}`,
    {},
    { silent: 'failures' },
  )

const CSV_IMPORT_POLL_INTERVAL_MS = 2500
/** The task goes on at the service while the connection is away for a minute. */
const MOST_FAILURES_IN_A_ROW = 24

export const csvBlobWithBom = (rows: readonly CsvRow[]): Blob =>
  new Blob([writeCsv(rows)], { type: 'text/csv;charset=utf-8;' })

export function countsOf(task: MemoImportTask) {
  const [success, skipped, failed] = [
    task.success_count ?? 0,
    task.skipped_count ?? 0,
    task.failed_count ?? 0,
  ]
  return { success, skipped, failed, done: success + skipped + failed }
}

/** Cancelling ends the asking only: the task goes on at the service. */
export async function pollImportTask(
  blob: Blob,
  fileName: string,
  {
    shouldCancel,
    onProgress,
  }: { shouldCancel?: () => boolean; onProgress?: (task: MemoImportTask) => void } = {},
): Promise<{ cancelled: boolean; task: MemoImportTask }> {
  let task = dataOf(await createMemoImport(blob, fileName), 'create memo import failed')
  let failures = 0
  while (!shouldCancel?.()) {
    onProgress?.(task)
    if (CSV_IMPORT_TERMINAL_STATUSES.includes(task.status)) return { cancelled: false, task }
    await sleep(CSV_IMPORT_POLL_INTERVAL_MS)
    if (shouldCancel?.()) break
    const outcome = await getMemoImport(task.task_id)
    failures = outcome.kind === 'failed' ? failures + 1 : 0
    if (!failures || failures > MOST_FAILURES_IN_A_ROW) task = dataOf(outcome, 'get memo import failed')
  }
  return { cancelled: true, task }
}
