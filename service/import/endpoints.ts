import { writeCsv } from '@common/import/csv'
import { IMPORT_SAMPLE_CSV_PATH, type MemoImportTask } from '@common/import/task'
import texts from '@common/texts/importService'
import { isKnownDevice } from '../accounts/sessions'
import { timeZoneOf } from '../accounts/timeZone'
import { RawAnswer, refuse } from '../http/answers'
import { readForm } from '../http/form'
import type { AccountCall, Endpoints } from '../http/routes'
import { findJob } from '../jobs/jobs'
import { importJob, NOTHING_COUNTED } from './import.job'

const SAMPLE = writeCsv([
  { content: '第一条笔记：每行一条，正文写在 content 列 #示例', created_at: '2024-01-05 09:30:00' },
  { content: 'A memo may have several lines.\nIts date may be left out.', created_at: '' },
])

function showTask({ backend, session, language }: AccountCall, id: number) {
  const job = findJob(backend, importJob, session.account, { id })
  if (!job) return refuse(texts.texts.noTask[language])
  const counts = job.progress ?? NOTHING_COUNTED
  const status = job.status === 'completed' && counts.failed_count ? 'completed_with_errors' : job.status
  return { task_id: id, status, ...counts } satisfies MemoImportTask
}

async function startTask(call: AccountCall) {
  const { backend, request, session, language } = call
  const { account } = session
  const file = (await readForm(request))?.get('file')
  if (!(file instanceof Blob) || !file.size) return refuse(texts.texts.noFile[language])
  const bytes = new Uint8Array(await file.arrayBuffer())
  const { id } = backend.database.run('INSERT INTO import_files (account, bytes) VALUES (?, ?)', [
    account,
    bytes,
  ])
  const job = backend.jobs.start(importJob, account, { file: id, timeZone: timeZoneOf(backend, account) })
  return showTask(call, job.id)
}

export const importEndpoints: Endpoints = {
  account: {
    'POST /api/v2/memo/imports': startTask,
    'GET /api/v2/memo/imports/:id': (call) => showTask(call, Number(call.path.id) || 0),
  },
  uploads: { 'POST /api/v2/memo/imports': isKnownDevice },
  bare: {
    [`GET ${IMPORT_SAMPLE_CSV_PATH}`]: () =>
      new RawAnswer({
        status: 200,
        headers: { 'content-type': 'text/csv; charset=utf-8', 'content-disposition': 'attachment' },
        body: SAMPLE,
      }),
  },
}
