/** Makes memos of the rows of a CSV file. A batch and its counts are one write, so a restart repeats and loses nothing. */
import { createHash } from 'node:crypto'
import { withoutNul } from '@common/controlCharacters'
import { looksLikeHtml, paragraphsOf } from '@common/import/cellMarkup'
import { type CsvRow, hasSurplusCells, readCsvTable, rowOf } from '@common/import/csv'
import { readImportDate, startsWithDay } from '@common/import/dates'
import { listFiles } from '../files/files'
import type { JobKind, RunningJob } from '../jobs/jobs'
import { insertMemo, type StoredMemo, updateMemo } from '../memos/memoStore'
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
    const allMarks = marksOf(rows)
    const counts = { ...(job.progress ?? NOTHING_COUNTED), total_count: lines.length }
    const handled = counts.success_count + counts.skipped_count + counts.failed_count
    for (let start = handled; start < lines.length; start += BATCH_SIZE) {
      await job.breathe()
      database.write(() => {
        const time = changeTime(backend, 'memos', account)
        for (const [place, cells] of lines.slice(start, start + BATCH_SIZE).entries()) {
          const [row, marks] = [rows[start + place]!, allMarks[start + place]!]
          counts[
            hasSurplusCells(names, cells)
              ? 'failed_count'
              : importRow(job, { row, marks, clock, isDayFirst, time })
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

const FIRST_BLOCK = /<(?:p|div|[uo]l|h[1-6r]|table|blockquote|pre)\b/i

/** A text before the first block gets one of its own: without it, its tags and addresses would not show as such. */
function inBlocks(content: string): string {
  const place = content.search(FIRST_BLOCK)
  const start = place < 0 ? content : content.slice(0, place)
  return start ? `<p>${start}</p>${content.slice(start.length)}` : content
}

interface Row {
  row: CsvRow
  marks: RowMarks
  clock: ZoneClock
  isDayFirst: boolean
  time: number
}

function importRow(
  { backend, account }: ImportJob,
  { row, marks, clock, isDayFirst, time }: Row,
): keyof ImportCounts {
  const { database } = backend
  const text = withoutNul(row.content!).trim()
  // Earlier versions took every text for markup.
  const asMarkup = inBlocks(text)
  const content = looksLikeHtml(text) ? asMarkup : text && paragraphsOf(text)
  const date = readImportDate(row.created_at ?? '', { isDayFirst })
  const moment = typeof date === 'string' ? clock.momentOf(date) : date

  // A memo that was deleted may come again.
  const importedAs = (mark: string) =>
    database.get<StoredMemo>(
      `SELECT memos.* FROM imported_rows JOIN memos USING (account, slug)
       WHERE imported_rows.account = ? AND mark = ? AND deleted_at = 0`,
      [account, mark],
    )
  const ids = [
    ...new Set(
      (row.file_ids ?? '')
        .split(/[\s,;]+/)
        .filter(Boolean)
        .map(Number),
    ),
  ]
  const lacksFiles = listFiles(backend, account, ids).length < ids.length

  const known = marks.texts.map(importedAs).find(Boolean)
  if (known) {
    // Pictures that could not be uploaded the first time come now, unless somebody has changed the memo since.
    const hasMore = !lacksFiles && ids.length > (JSON.parse(known.files) as number[]).length
    if (!hasMore || database.get('SELECT id FROM memo_versions WHERE memo = ?', known.id))
      return 'skipped_count'
    updateMemo(backend, known, { files: JSON.stringify(ids) })
    return 'success_count'
  }
  const named = marks.name && importedAs(marks.name)
  // Written at that very time, it is the same note, which was changed there or here since.
  const isSameTime = /\d:\d/.test(row.created_at ?? '') && named && named.created_at === moment
  if (named && (isSameTime || [text, asMarkup, content].includes(named.content))) return 'skipped_count'

  if (lacksFiles || (!ids.length && !content)) return 'failed_count'

  const slug = insertMemo(backend, account, {
    content,
    created_at: moment !== null && moment > 0 ? Math.min(moment, backend.now()) : backend.now(),
    updated_at: time,
    memo_from: 'import',
    files: JSON.stringify(ids),
  })
  for (const mark of [marks.texts[0], marks.name])
    if (mark) database.run('INSERT OR REPLACE INTO imported_rows VALUES (?, ?, ?)', [account, mark, slug])
  return 'success_count'
}

interface RowMarks {
  /** Of its text and date. Each of them alone tells that the row was imported; the first is kept. */
  texts: string[]
  /** Of what it was called where it came from. */
  name?: string
}

/**
 * A row is known by its text and date as they are written. Who notes "Gym" each day and exports no dates has it ten times:
 * the second row of one text is known by being the second, and so on.
 *
 * A name helps where the text was changed since. Alone it says little: some programs number each day or book anew, or all
 * notes with each export.
 */
function marksOf(rows: readonly CsvRow[]): RowMarks[] {
  const written = rows.map(({ platform, item_type, id, content, created_at = '', images = '' }) => ({
    name: id?.trim() && digest(['id', platform, item_type, id]),
    text: digest(['text', content, created_at, images]),
  }))
  const textsOf = new Map<string, Set<string>>()
  for (const { name, text } of written)
    if (name) textsOf.set(name, (textsOf.get(name) ?? new Set()).add(text))
  /** The rows of each text, by their names: one that is there twice with its name is one note. */
  const alike = new Map<string, Map<string | number, number>>()
  return written.map(({ name, text }, row) => {
    const places = alike.get(text) ?? new Map<string | number, number>()
    alike.set(text, places)
    const place = places.get(name || row) ?? places.size
    places.set(name || row, place)
    const own = place ? digest([text, place]) : text
    if (!name) return { texts: [own] }
    // Earlier versions kept the second.
    return { texts: [own, digest([name, text])], name: textsOf.get(name)!.size === 1 ? name : undefined }
  })
}

const digest = (parts: unknown[]): string =>
  createHash('sha256').update(JSON.stringify(parts)).digest('base64url')
