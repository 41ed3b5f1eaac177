/** Input that can't be imported. Its message is the key of what the user is told, below the import's texts. */
export class ImportProblem extends Error {
  override name = 'ImportProblem'
}

export type CsvFolderCode = 'NO_CSV' | 'MULTIPLE_CSV' | 'EMPTY_CSV' | 'PARSE_CSV_FAILED' | 'MISSING_COLUMNS'

/** Each view has words of its own for these. */
export class CsvFolderProblem extends Error {
  override name = 'CsvFolderProblem'
  constructor(
    readonly code: CsvFolderCode,
    readonly missingColumns: readonly string[] = [],
  ) {
    super(code)
  }
}

/** The user closed the picker. */
export const isDismissal = (error: unknown): boolean =>
  error instanceof DOMException && error.name === 'AbortError'
