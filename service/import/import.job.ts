/** Makes memos of the rows of a CSV file. A batch and its counts are one write, so a restart repeats and loses nothing. */
import { createHash } from 'node:crypto'
import { withoutNul } from '@common/controlCharacters'
import { type CsvRow, hasSurplusCells, readCsvTable, rowOf } from '@common/import/csv'
import { readImportDate, startsWithDay } from '@common/import/dates'
import { listFiles } from '../files/files'
import type { JobKind, RunningJob } from '../jobs/jobs'
import { insertMemo } from '../memos/memoStore'
import { changeTime } from '../storage/changeTime'
import { type ZoneClock, zoneClock } from '../time'

interface ImportInput {
  file: number
  timeZone: string
}

interface ImportCounts {
  total_count: number
  success_count: number
  skipped_count: number
  failed_count: number
}

type ImportJob = RunningJob<ImportInput, ImportCounts>

const BATCH_SIZE = 100

export const NOTHING_COUNTED: ImportCounts = {
  total_count: 0,
  success_count: 0,
  skipped_count: 0,
  failed_count: 0,
}

export const importJob: JobKind<ImportInput, null, ImportCounts> = {
  name: 'import',
  afterRestart: 'resume',
  async run(job) {
    const { backend, account, input } = job
    const { database } = backend
    const file = database.get<{ bytes: Uint8Array }>(
      'SELECT bytes FROM import_files WHERE id = ?',
      input.file,
    )!
    const { header, lines, brokenQuote } = readCsvTable(new TextDecoder().decode(file.bytes))
    const names = header.map((name) => name.trim().toLowerCase())
    if (brokenQuote || !names.includes('content')) throw new Error('The file is no table of memos')

    const clock = zoneClock(input.timeZone)
    const dates = names.lastIndexOf('created_at')
    const isDayFirst = startsWithDay(lines.map((cells) => cells[dates]))
    const rows = lines.map((cells) => rowOf(names, cells))
    const marks = marksOf(rows)
    const counts = { ...(job.progress ?? NOTHING_COUNTED), total_count: lines.length }
    const handled = counts.success_count + counts.skipped_count + counts.failed_count
    for (let start = handled; start < lines.length; start += BATCH_SIZE) {
      await job.breathe()
      database.write(() => {
        const time = changeTime(backend, 'memos', account)
        for (const [place, cells] of lines.slice(start, start + BATCH_SIZE).entries()) {
          const [row, mark] = [rows[start + place]!, marks[start + place]!]
          counts[
            hasSurplusCells(names, cells)
              ? 'failed_count'
              : importRow(job, row, { mark, clock, isDayFirst, time })
          ]++
        }
        job.save(counts)
      })
    }
    return null
  },
  onEnd: ({ input }, { backend }) =>
    void backend.database.run('DELETE FROM import_files WHERE id = ?', input.file),
}

function importRow(
  { backend, account }: ImportJob,
  row: CsvRow,
  { mark, clock, isDayFirst, time }: { mark: string; clock: ZoneClock; isDayFirst: boolean; time: number },
): keyof ImportCounts {
  const { database } = backend
  // A memo that was deleted may come again.
  const isKnown = database.get(
    `SELECT 1 FROM imported_rows JOIN memos USING (account, slug)
     WHERE imported_rows.account = ? AND mark = ? AND deleted_at = 0`,
    [account, mark],
  )
  if (isKnown) return 'skipped_count'

  const content = withoutNul(row.content!).trim()
  const ids = [
    ...new Set(
      (row.file_ids ?? '')
        .split(/[\s,;]+/)
        .filter(Boolean)
        .map(Number),
    ),
  ]
  if (ids.length ? listFiles(backend, account, ids).length < ids.length : !content) return 'failed_count'

  const date = readImportDate(row.created_at ?? '', { isDayFirst })
  const moment = typeof date === 'string' ? clock.momentOf(date) : date
  const slug = insertMemo(backend, account, {
    content,
    created_at: moment !== null && moment > 0 ? Math.min(moment, backend.now()) : backend.now(),
    updated_at: time,
    memo_from: 'import',
    files: JSON.stringify(ids),
  })
  database.run('INSERT OR REPLACE INTO imported_rows VALUES (?, ?, ?)', [account, mark, slug])
  return 'success_count'
}

/**
 * A row is known by what it was called where it came from, or else by its text and date as they are written. Who notes
 * "Gym" each day and exports no dates has it ten times: the second row of one mark is known by being the second, and so
 * on. A name that stands for different notes is none by itself: some programs number each day or book anew.
 */
function marksOf(rows: readonly CsvRow[]): string[] {
  const written = rows.map(({ platform, item_type, id, content, created_at = '', images = '' }) => ({
    name: id?.trim() && digest(['id', platform, item_type, id]),
    text: digest(['text', content, created_at, images]),
  }))
  const textsOf = new Map<string, Set<string>>()
  for (const { name, text } of written)
    if (name) textsOf.set(name, (textsOf.get(name) ?? new Set()).add(text))
  const counts = new Map<string, number>()
  return written.map(({ name, text }) => {
    if (name) return textsOf.get(name)!.size === 1 ? name : digest([name, text])
    const earlier = counts.get(text) ?? 0
    counts.set(text, earlier + 1)
    return earlier ? digest([text, earlier]) : text
  })
}

const digest = (parts: unknown[]): string =>
  createHash('sha256').update(JSON.stringify(parts)).digest('base64url')
