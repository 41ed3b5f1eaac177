import type { DataContext } from '../context'
import type { FileId, MemoFile } from '../records'

/** The attachments that are known here, highest id first, from below an id on. */
export const getFilesBelow = ({ database }: DataContext, id: FileId, limit: number): Promise<MemoFile[]> =>
  database.files.where('id').below(id).reverse().limit(limit).toArray()
