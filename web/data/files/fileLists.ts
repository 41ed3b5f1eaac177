/** Rules for attachments: which are the service's, which wait here, and what two lists share. */
import { isLocal, type FileId, type MemoFile, type MemoRecord } from '../records'

/** An attachment, or only its id while nothing more is known of it here. */
export type Attachment = MemoFile | FileId

export const idOf = (attachment: Attachment): FileId =>
  typeof attachment === 'number' ? attachment : attachment.id

/** Whether the service gave this id; 0 stands for "none yet". */
export const isRemoteId = (id: FileId | null | undefined): id is FileId => !!id && !isLocal(id)

/** An attachment that the service does not have yet. */
export const isPending = (attachment: Attachment): attachment is MemoFile => !isRemoteId(idOf(attachment))

/** The service's ids in a list, each once. */
export const collectRemoteFileIds = (attachments: readonly Attachment[]): FileId[] => [
  ...new Set(attachments.map(idOf).filter(isRemoteId)),
]

/** Whether an attachment waits for its upload. Each push tries it again. */
export const isUploadable = (file: MemoFile): boolean =>
  isPending(file) && !!(file.file || file.videoRequestId)

/** Equal for two lists exactly when the service would see the same attachments in them. */
export const fileIdsFingerprint = (attachments: readonly Attachment[]): string =>
  collectRemoteFileIds(attachments)
    .sort((a, b) => a - b)
    .join()

/** All attachments of both lists, those of the first before the rest of the second. */
export function uniteAttachments<Kind extends Attachment>(
  first: readonly Kind[],
  second: readonly Kind[],
): Kind[] {
  const ids = new Set(first.map(idOf))
  return [...first, ...second.filter((attachment) => !ids.has(idOf(attachment)))]
}

type WithFiles = Pick<MemoRecord, 'files' | 'file_ids'>
type Written = WithFiles & Pick<MemoRecord, 'content'>

/** All that is attached to a memo, in order. */
export const attachmentsOf = ({ files, file_ids }: WithFiles): Attachment[] =>
  uniteAttachments<Attachment>(files ?? [], (file_ids ?? []).filter(isRemoteId))

/** Whether two records of a memo hold the same text and attachments. */
export const haveSameWriting = (a: Written, b: Written): boolean =>
  a.content === b.content && fileIdsFingerprint(attachmentsOf(a)) === fileIdsFingerprint(attachmentsOf(b))

/** What a memo's two fields hold for these attachments. */
export const fieldsFor = (attachments: readonly Attachment[]): Required<WithFiles> => ({
  files: attachments.filter((attachment) => typeof attachment !== 'number'),
  file_ids: collectRemoteFileIds(attachments),
})
