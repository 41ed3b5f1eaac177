import Papa from 'papaparse'

export type CsvRow = Record<string, string>

export interface CsvTable {
  header: string[]
  lines: string[][]
  /** A quote is never closed, or stands where none can: from there on, where lines end is a guess. */
  brokenQuote: { line: number; text: string } | null
}

const LONGEST_EXCERPT = 40
export const excerptOf = (text: string): string =>
  text.length > LONGEST_EXCERPT ? `${text.slice(0, LONGEST_EXCERPT)}…` : text

const DELIMITERS = [',', '\t', ';']

/** The header tells the delimiter. The texts below it are prose, full of commas and semicolons. */
export function readCsvTable(written: string): CsvTable {
  const text = written.replace(/^\uFEFF/, '').replace(/\r\n?/g, '\n')
  const firstLine = /.+/.exec(text)?.[0] ?? ''
  const delimiter = DELIMITERS.find((sign) => firstLine.includes(sign)) ?? ','
  const { data, errors } = Papa.parse<string[]>(text, { delimiter, newline: '\n', skipEmptyLines: 'greedy' })
  const header = data.shift() ?? []
  const lines = header.length === 1 ? data.map((cells) => [cells.join(delimiter)]) : data
  return { header, lines, brokenQuote: errors[0] ? brokenQuoteAt(text, errors[0].index!) : null }
}

function brokenQuoteAt(text: string, place: number) {
  const before = text.slice(0, place).split('\n')
  return { line: before.length, text: excerptOf(before.at(-1)! + text.slice(place).split('\n', 1)[0]!) }
}

/** Any name makes a plain field this way, "__proto__" too. */
export const rowOf = (header: readonly string[], cells: readonly string[]): CsvRow =>
  Object.fromEntries(header.map((name, place) => [name, cells[place] ?? '']).filter(([name]) => name))

/** Cells without a column are the rest of a text that was split at its commas. */
export const hasSurplusCells = (header: readonly string[], cells: readonly string[]): boolean =>
  cells.slice(header.length).some(Boolean)

/** The mark at its start tells spreadsheets that it is UTF-8. */
export function writeCsv(rows: readonly CsvRow[]): string {
  const fields = Object.keys(rows[0] ?? {})
  return `\uFEFF${rows.length ? Papa.unparse({ fields, data: rows.map((row) => fields.map((name) => row[name])) }) : ''}`
}
