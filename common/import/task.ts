/** The import of a CSV file by the service, as both sides know it. */
export interface MemoImportTask {
  task_id: string | number
  status: string
  total_count?: number
  success_count?: number
  skipped_count?: number
  failed_count?: number
}

/** With any other status a task still runs. */
export const CSV_IMPORT_TERMINAL_STATUSES = ['completed', 'completed_with_errors', 'failed']

export const IMPORT_SAMPLE_CSV_PATH = '/static/kovra_import_sample.csv'
