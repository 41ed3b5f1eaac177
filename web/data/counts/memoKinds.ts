/*
 * Tells what a memo holds from its own record, reading missing or empty lists as none.
 */
import type { MemoFile, MemoRecord } from '../records'

export const isImage = (file: MemoFile): boolean => !!file.type?.startsWith('image')
/**
 * Only the bare word 'audio' counts, while anything beginning with 'record' does: 'audio/mpeg' is
 * no recording.
 */
export const isRecording = (file: MemoFile): boolean =>
  file.type === 'audio' || !!file.type?.startsWith('record')
export const isVideo = (file: MemoFile): boolean => file.type === 'video'

/** What a memo holds. Each kind has a counter and a filter. */
export const memoKinds = {
  no_tag: (memo: MemoRecord) => !memo.tags?.length,
  image: (memo: MemoRecord) => !!memo.files?.some(isImage),
  link: (memo: MemoRecord) => !!memo.links?.length,
  record: (memo: MemoRecord) => !!memo.files?.some(isRecording),
  video: (memo: MemoRecord) => !!memo.files?.some(isVideo),
}

export type MemoKind = keyof typeof memoKinds
