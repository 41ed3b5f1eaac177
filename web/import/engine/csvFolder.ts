/** A folder with one CSV file at its top, and anywhere below it the pictures that its rows name. */
import { type CsvRow, readCsvTable, rowOf } from '@common/import/csv'
import { problemOf } from './csvTable'
import { readFileWithDetectedEncoding } from './encoding'
import type { Directory } from './folders'
import { createFileFinder, type FindFile, isHidden, normalizeCsvRef } from './paths'
import { CsvFolderProblem } from './problems'

const FULL_FORMAT_CSV_COLUMNS = ['platform', 'item_type', 'id', 'content', 'created_at']
const FOLDER_CSV_COLUMNS = [...FULL_FORMAT_CSV_COLUMNS, 'images']
/** All columns that the service reads. */
const KNOWN_CSV_COLUMNS = [...FOLDER_CSV_COLUMNS, 'file_ids']
export const IMPORT_IMAGES_PER_MEMO = 18

export interface CsvFolderPayload {
  rows: CsvRow[]
  csvFileName: string
  /** See `ReadFile`. */
  doubtfulLine?: string
  folderName: string
  rowCount: number
  imageRefCount: number
  uniqueImageCount: number
  getFileByPath: FindFile
}

export const hasFullFormatColumns = (names: readonly string[]): boolean =>
  FULL_FORMAT_CSV_COLUMNS.every((name) => names.includes(name))

/** Those with something in them that no memo will show. */
export function unusedColumns(rows: readonly CsvRow[]): string[] {
  const names = Object.keys(rows[0] ?? {})
  const used = hasFullFormatColumns(names) ? KNOWN_CSV_COLUMNS : ['content', 'created_at']
  return names.filter((name) => !used.includes(name) && rows.some((row) => row[name]?.trim()))
}

export const splitImageRefs = (cell = ''): string[] => cell.split(/[,;]/).map(normalizeCsvRef).filter(Boolean)

export const countTruncatedImageRefs = (rows: readonly CsvRow[], limit = IMPORT_IMAGES_PER_MEMO): number =>
  rows.reduce((sum, row) => sum + Math.max(splitImageRefs(row.images).length - limit, 0), 0)

export const nameWithFileIds = ({ csvFileName }: CsvFolderPayload): string =>
  csvFileName.replace(/\.csv$/i, '_with_file_ids.csv')

function parseFullFormatCsv(text: string): { rows: CsvRow[]; fields: string[] } {
  const table = readCsvTable(text)
  const { header, lines } = table
  const problem = problemOf(table)
  if (problem) throw new CsvFolderProblem('PARSE_CSV_FAILED', [], problem)
  if (!lines.length) throw new CsvFolderProblem('EMPTY_CSV')
  const missing = FOLDER_CSV_COLUMNS.filter((name) => !header.includes(name))
  if (missing.length) throw new CsvFolderProblem('MISSING_COLUMNS', missing)
  return { rows: lines.map((cells) => rowOf(header, cells)), fields: header }
}

export async function readCsvFolder({ name, entries }: Directory): Promise<CsvFolderPayload> {
  const [table, another] = entries.filter((entry) => /^[^/]*\.csv$/i.test(entry.path) && !isHidden(entry))
  if (!table || another) throw new CsvFolderProblem(table ? 'MULTIPLE_CSV' : 'NO_CSV')
  const { text, doubtfulLine } = await readFileWithDetectedEncoding(await table.getFile())
  const { rows } = parseFullFormatCsv(text)
  const references = rows.flatMap((row) => splitImageRefs(row.images))
  return {
    rows,
    csvFileName: table.path,
    doubtfulLine,
    folderName: name,
    rowCount: rows.length,
    imageRefCount: references.length,
    uniqueImageCount: new Set(references).size,
    getFileByPath: createFileFinder(entries),
  }
}
