/** How a page writes an export. It may write only where the user has just sent it, in one of the two dialogs. */

/** A file below a folder that the host has named to the page. */
export interface ExportPlace {
  rootPath: string
  /** With "/" between its folders. */
  relativePath: string
}

/** `error` is a word of the system, "ENOSPC" for instance, or a sentence. A refused request has none. */
export type ExportAnswer = { ok: boolean; error?: string }

/** A file is written in pieces, one after the other. It has its name only once the last one is there. */
export interface ExportPiece extends ExportPlace {
  /** The bytes, as Base64 or one by one. */
  buffer: string | readonly number[]
  /** How many bytes came before. */
  offset?: number
  hasMore?: boolean
  /** The bytes are a web page, and the file becomes its print. */
  asPdf?: boolean
}

export interface ExportRequests {
  'export:pickDirectory': {
    payload: { subfolderName?: string }
    answer: { canceled: boolean; rootPath?: string; error?: string }
  }
  /** Lets the page write this one file. */
  'export:pickFile': {
    payload: { name: string }
    answer: { canceled: boolean; place?: ExportPlace; error?: string }
  }
  'export:ensureDir': { payload: { dirPath: string }; answer: ExportAnswer }
  'export:fileExists': { payload: ExportPlace; answer: boolean }
  'export:writeFile': { payload: ExportPiece; answer: ExportAnswer }
  'export:writeFileFromUrl': {
    payload: ExportPlace & { url: string; timeout?: number }
    answer: ExportAnswer
  }
  /** Ends the downloads into a folder, and removes what is unfinished there. */
  'export:cancel': { payload: { rootPath: string }; answer: ExportAnswer }
}
