/** What the user has given the import in the settings: start page -> (another app's page ->) parsed -> importing. */
import { computed, ref, shallowRef } from 'vue'
import { snackbarService } from '@web/kit'
import { timed } from '@web/services/analytics/measuring'
import { translate } from '@web/shell/i18n'
import {
  askAllOrSome,
  confirmStart,
  describeProblem,
  pageText,
  paneText,
  remarksOnLine,
  remarksOnRows,
  remarksOnTable,
  runAlone,
} from '../dialogue'
import { countTruncatedImageRefs, readCsvFolder } from '../engine/csvFolder'
import { pickDirectory, supportsDirectoryPicker } from '../engine/folders'
import type { ParsedRow } from '../engine/localImport'
import { CsvFolderProblem, ImportProblem, isDismissal } from '../engine/problems'
import { isZip } from '../engine/zip'
import type { OtherSource } from '../guides/guides'
import { parseAppleNotesZip, parseCSV, parseDayOneCsv, parseShoujiHtml, parseZIP } from '../sources/files'
import { parseDeDaoText, parseWeReadText } from '../sources/readingApps'
import { type CsvInput, importDefaultCsvViaV2, importRows, tellOfTruncatedImages } from './runImport'

/**
 * 10 MiB, or 10,485,760 bytes; a file of exactly this size is still taken.
 */
const LARGEST_CSV_BYTES = 10 * 2 ** 20

/** The file that each type of import takes, and the name of its upload area's texts. */
const FILE_TYPES = {
  // The client's own export is taken along to the page that brings its attachments too.
  csv: { accept: '.csv', alsoPicked: ',.zip', texts: 'uploadArea' },
  html: { accept: '.zip', texts: 'uploadArea' },
  apple: { accept: '.zip', texts: 'uploadAreaForApple' },
  shouji: { accept: '.html', texts: 'uploadAreaForShouji' },
  dayone: { accept: '.csv', texts: 'uploadAreaForDayone' },
}

/**
 * Codes without an entry get the general 'parseError' text.
 */
const FOLDER_TEXTS: Record<string, string> = {
  NO_CSV: 'folderNoCsv',
  MULTIPLE_CSV: 'folderMultipleCsv',
  MISSING_COLUMNS: 'folderMissingColumns',
}

/**
 * Missing columns are more use to the user than the error's description, so they go first: columns
 * a and b give the text followed by ': a, b'. Where there is neither, `filter` keeps a dangling
 * colon away.
 */
function describeFolderProblem(error: unknown): string {
  const text = paneText((error instanceof CsvFolderProblem && FOLDER_TEXTS[error.code]) || 'parseError')
  const missing = error instanceof CsvFolderProblem ? error.missingColumns.join(', ') : ''
  return [text, missing || describeProblem(error)].filter(Boolean).join(': ')
}

/** `rows` are the user's own ideas where there are `highlights` beside them. */
type Parsed = { csv: CsvInput } | { rows: ParsedRow[]; highlights?: ParsedRow[]; doubtfulLine?: string }

/** Long enough to find the place in the file. */
const explain = (message: string) => void snackbarService.show({ message, duration: 10_000 })
const say = (key: string, values?: { count: number }) => void snackbarService.show(paneText(key, values))

/**
 * Takes the ending from `FILE_TYPES`; '.csv' is the case that falls through to 'invalidFileType'.
 */
function askForType(ending: string): string {
  if (ending === '.zip') return pageText('invalidZipType')
  return paneText(ending === '.html' ? 'invalidHtmlType' : 'invalidFileType')
}

interface InputEvents {
  onImported: () => void
  /** An archive was given where a table is wanted: most likely an export. */
  onArchive: (file: File) => void
}

/**
 * Holds the input from choice to import. Files, a folder or pasted text all end up in `parsed`;
 * `confirmImport` or the view then leads to `importParsedRows`, which empties everything once the
 * import has succeeded.
 */
export function useImportInput(initialType: 'csv' | 'html', { onImported, onArchive }: InputEvents) {
  const source = shallowRef<OtherSource | null>(null)
  const fileNames = ref<string[]>([])
  const pastedText = ref('')
  const parsed = shallowRef<Parsed | null>(null)
  /** Rises with each reset: what was being read before it is no longer wanted. */
  let generation = 0

  // A chosen app outweighs the type with which the settings were opened; after a reset the initial
  // type holds again.
  const importType = computed(() => source.value?.key ?? initialType)
  // Null means that this type is pasted and has no upload area.
  const fileType = computed(() =>
    importType.value === 'weread' || importType.value === 'dedao' ? null : FILE_TYPES[importType.value],
  )
  /** What the files of other apps hold. */
  const isMarkdown = () => Boolean(source.value && fileType.value)
  const folder = computed(() =>
    parsed.value && 'csv' in parsed.value && 'folderName' in parsed.value.csv ? parsed.value.csv : null,
  )
  // Worked out from `parsed`, so the view and the confirmation dialogs give the same remarks.
  const remarks = computed(() => {
    const input = parsed.value
    if (!input) return []
    if ('csv' in input) return remarksOnTable(input.csv)
    const rows = [...input.rows, ...(input.highlights ?? [])]
    return [
      ...remarksOnLine(input.doubtfulLine),
      ...remarksOnRows(rows, { isMarkdown: isMarkdown(), isOwnExport: importType.value === 'html' }),
    ]
  })
  // Highlights count too: 3 ideas and 5 highlights give 8, although the user may later take the
  // ideas alone.
  const totalRows = computed(() => {
    const input = parsed.value
    if (!input) return 0
    return 'csv' in input ? input.csv.rows.length : input.rows.length + (input.highlights?.length ?? 0)
  })

  // Also drops the chosen app, which leads back to the start page. Raising `generation` makes a
  // file that is still being read discard its result.
  function resetImport() {
    generation++
    source.value = parsed.value = null
    fileNames.value = []
    pastedText.value = ''
  }

  // Wraps bare rows as `Parsed`. The Day One parser needs no wrapping, since it answers an object
  // that can carry a doubtful line as well.
  const timedRows = async (label: string, parse: () => Promise<ParsedRow[]>) => ({
    rows: await timed(label, parse),
  })
  async function parseFiles(files: readonly File[]): Promise<Parsed> {
    // The cast relies on `processFiles`, which returns early when there are no files.
    const [file] = files as [File]
    // One empty file rejects the whole choice, even among several good ones.
    if (files.some(({ size }) => !size)) throw new ImportProblem('zeroByteFile')
    if (importType.value === 'shouji') return timedRows('parseShoujiHtml', () => parseShoujiHtml(files))
    if (importType.value === 'apple') return timedRows('parseAppleNotesZip', () => parseAppleNotesZip(file))
    if (importType.value === 'dayone') return timed('parseDayOneCsv', () => parseDayOneCsv(file))
    if (importType.value === 'html') return { rows: await parseZIP(file) }
    // What is left here is the plain table. Files that were picked, not dropped, have had no check
    // of their ending, and either the name or the type is enough.
    if (!/\.csv$/i.test(file.name) && file.type !== 'text/csv') throw new ImportProblem('invalidFileType')
    // Checked before parsing, so a file that is too large is not parsed at all.
    if (file.size > LARGEST_CSV_BYTES) throw new ImportProblem('fileTooLarge')
    return { csv: { ...(await parseCSV(file)), fileName: file.name } }
  }

  async function processFiles(given: readonly File[]) {
    const files = importType.value === 'shouji' ? given : given.slice(0, 1)
    if (!files.length) return
    // Handed over before anything is changed, so an input that is already parsed stays.
    if (importType.value === 'csv' && (await isZip(files[0]!))) return onArchive(files[0]!)
    // The latest choice wins. If a first file has 1 and a second one raises the number to 2, the
    // first finds 2 when it is done and drops its rows.
    const own = ++generation
    fileNames.value = files.map(({ name }) => name)
    try {
      const input = await parseFiles(files)
      if (own !== generation) return
      parsed.value = input
    } catch (error) {
      // A late failure must neither be told nor reset the newer input.
      if (own !== generation) return
      const reason = describeProblem(error)
      // An `ImportProblem` explains itself; other errors need the general text before them to make
      // sense to the user.
      explain(error instanceof ImportProblem ? reason : `${paneText('parseError')}: ${reason}`)
      return resetImport()
    }
    if (source.value) say('parseSuccess', { count: totalRows.value })
    // Tables and 'shouji' files wait for the user to start the import; the other types go straight
    // to the question.
    if (importType.value !== 'csv' && importType.value !== 'shouji') await confirmImport()
  }

  async function handleDrop(files: readonly File[]) {
    // Not to be called for the pasted types, whose `fileType` is null.
    const { accept } = fileType.value!
    const isFitting = async (file: File) =>
      file.name.toLowerCase().endsWith(accept) || (importType.value === 'csv' && isZip(file))
    // `filter` cannot wait for a promise, so the answers are gathered first and then looked up by
    // place: true, false, true keeps the first and third file.
    const areFitting = await Promise.all(files.map(isFitting))
    const fitting = files.filter((_, place) => areFitting[place])
    // Complains only when nothing fits; in a mixed drop the unfitting files are passed over
    // silently. An empty drop goes on and ends in `processFiles`.
    if (files.length && !fitting.length) return void snackbarService.show(askForType(accept))
    await processFiles(fitting)
  }

  async function onSelectFolderClick() {
    if (!supportsDirectoryPicker()) return say('folderNotSupported')
    try {
      const csv = await readCsvFolder(await pickDirectory())
      parsed.value = { csv }
      fileNames.value = [csv.folderName || csv.csvFileName]
      // Told at once, so the user knows before starting that some pictures will be left out.
      tellOfTruncatedImages(countTruncatedImageRefs(csv.rows))
    } catch (error) {
      // Closing the folder dialog is no error and leaves the present input as it is.
      if (isDismissal(error)) return
      explain(describeFolderProblem(error))
      resetImport()
    }
  }

  async function processPastedText() {
    if (!pastedText.value.trim()) return say('pasteEmptyError')
    const parse = importType.value === 'weread' ? parseWeReadText : parseDeDaoText
    // The same text is read twice, once for each kind of note.
    const [rows, highlights] = [parse(pastedText.value, 'idea'), parse(pastedText.value, 'highlight')]
    if (!rows.length && !highlights.length) return say('parseError')
    // Highlights alone become the plain `rows`, as there is nothing to choose between: 0 ideas and
    // 4 highlights give 4 rows and an ordinary confirmation.
    parsed.value = rows.length ? { rows, highlights } : { rows: highlights }
    await confirmImport()
  }

  async function confirmImport() {
    const input = parsed.value
    // With ideas and highlights together `chooseRows` asks a question of its own; without this
    // line the user would be asked twice.
    if (input && 'rows' in input && input.highlights?.length) return importParsedRows()
    const title = pageText('confirmTitle', { count: totalRows.value })
    if (await confirmStart(title, [...remarks.value, paneText('confirmContent')].join('\n')))
      await importParsedRows()
  }

  /** Null when the user wants none. */
  async function chooseRows(rows: ParsedRow[], highlights: ParsedRow[]): Promise<ParsedRow[] | null> {
    if (!highlights.length) return rows
    const choice = await askAllOrSome(
      paneText('confirmManyTitle'),
      [
        ...remarks.value,
        paneText('confirmManyContent', { ideas: rows.length, highlights: highlights.length }),
      ].join('\n'),
      translate('sheetPages.import.all_import'),
      { text: translate('sheetPages.import.only_import_highlights'), action: 'ideas' },
    )
    // Any answer but 'cancel' and 'all' takes the ideas alone.
    return choice === 'cancel' ? null : choice === 'all' ? [...rows, ...highlights] : rows
  }

  // Tables go to the service, rows of other kinds are imported from the client. False means that
  // the input is not used up, be it by failure or by cancelling.
  async function run(input: Parsed): Promise<boolean> {
    if ('csv' in input) return importDefaultCsvViaV2(input.csv)
    const rows = await chooseRows(input.rows, input.highlights ?? [])
    return (
      rows !== null &&
      importRows(rows, { isMarkdown: isMarkdown(), isOwnExport: importType.value === 'html' })
    )
  }

  const importParsedRows = () =>
    runAlone(async () => {
      const input = parsed.value
      // The input is cleared only if it is still the one that was imported, so anything chosen
      // while the import ran is kept, and `onImported` is not called then.
      if (!input || !(await run(input)) || parsed.value !== input) return
      resetImport()
      onImported()
    })

  return {
    source,
    fileNames,
    pastedText,
    importType,
    fileType,
    folder,
    remarks,
    totalRows,
    resetImport,
    processFiles,
    handleDrop,
    onSelectFolderClick,
    processPastedText,
    importParsedRows,
  }
}
