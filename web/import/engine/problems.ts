import type { TextValues } from '@common/texts/define'

/** Input that can't be imported. Its message is the key of what the user is told, below the import's texts. */
export class ImportProblem extends Error {
  override name = 'ImportProblem'
  constructor(
    key: string,
    readonly values?: TextValues,
  ) {
    super(key)
  }
}

export type CsvFolderCode = 'NO_CSV' | 'MULTIPLE_CSV' | 'EMPTY_CSV' | 'PARSE_CSV_FAILED' | 'MISSING_COLUMNS'

/** Each view has words of its own for these. The cause tells what is wrong with a table that can't be read. */
export class CsvFolderProblem extends Error {
  override name = 'CsvFolderProblem'
  constructor(
    readonly code: CsvFolderCode,
    readonly missingColumns: readonly string[] = [],
    cause?: ImportProblem,
  ) {
    super(code, { cause })
  }
}

/** The user closed the picker. */
export const isDismissal = (error: unknown): boolean =>
  error instanceof DOMException && error.name === 'AbortError'
