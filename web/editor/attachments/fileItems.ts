/** The entries of the editor's file list, and the rules for what the memo gets of them. */
import { baseName, isVisualFile } from '@common/memos/mediaFiles'
import { isLocal, type MemoFile } from '@web/data'

export interface EditorUploadItem extends MemoFile {
  uid: string
  /**
   * "waiting": kept on this device, and with its memo a sync uploads it. "refused": the service won't have it, so the
   * memo waits until the user removes it or tries again.
   */
  status: 'uploading' | 'uploaded' | 'waiting' | 'refused'
  /** Per cent of the upload. */
  progress: number
  /** The upload doesn't move. The memo can go without it: a sync uploads the file later. */
  isStuck?: boolean
}

export const itemOf = (file: MemoFile): EditorUploadItem => ({
  ...file,
  uid: file.uid ?? crypto.randomUUID(),
  status: file.id && !isLocal(file.id) ? 'uploaded' : 'waiting',
  progress: 100,
})

/** An entry as a draft holds it. */
export const draftFileOf = ({
  progress: _progress,
  status: _status,
  isStuck: _isStuck,
  ...file
}: EditorUploadItem): MemoFile => file

/** An entry as a memo holds it. The picked file shows the picture until a sync brings the memo back. */
export function memoFileOf(item: EditorUploadItem): MemoFile {
  const { uid, ...file } = draftFileOf(item)
  return item.status === 'uploaded' ? file : { ...file, uid }
}

/** Whether the memo can be stored with the file as it is. */
export const isReady = ({ status, isStuck }: EditorUploadItem): boolean =>
  status === 'uploaded' || status === 'waiting' || (status === 'uploading' && !!isStuck)

/** A live photo is two files of one name: the picture stands for both. */
export function withLivePhoto(
  items: readonly EditorUploadItem[],
  item: EditorUploadItem,
): EditorUploadItem[] {
  const name = item.type.includes('image') && baseName(item.name)
  return items.filter(
    (other) =>
      other.uid === item.uid || (name && other.type === 'live_photo' && baseName(other.name) === name),
  )
}

/** Puts pictures and videos into another order. Recordings and the like keep their places. */
export function reorderVisual(
  items: readonly EditorUploadItem[],
  order: readonly EditorUploadItem[],
): EditorUploadItem[] {
  const next = order[Symbol.iterator]()
  return items.map((item) => (isVisualFile(item) ? (next.next().value ?? item) : item))
}
