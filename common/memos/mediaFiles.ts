/** Tells the attachments of a memo apart, for cards, lists and the editor. */
import { twoDigits } from '../numbers'

/** What tells an attachment's kind: its own type and name, or those of the file that is not uploaded yet. */
export interface MediaFile {
  type?: string
  name?: string
  file?: { type?: string; name?: string } | null
}

/** A live photo's moving half is shown with its picture, never as a video of its own. */
export function isVideoFile(file: MediaFile | null | undefined): boolean {
  if (!file || file.type === 'live_photo' || isAudioFile(file)) return false
  const isVideo = (type = '') => type === 'video' || type.startsWith('video/')
  return (
    isVideo(file.type) || isVideo(file.file?.type) || /\.(mp4|mov)$/i.test(file.name || file.file?.name || '')
  )
}

/** Pictures and videos: what stands in a memo's grid and what figure references count. */
export const isVisualFile = (file: MediaFile | null | undefined): boolean =>
  isVideoFile(file) || !!file?.type?.includes('image') || !!file?.file?.type?.includes('image')

export const isAudioFile = ({ type }: MediaFile): boolean => type === 'audio' || type === 'recorded'

/** "01:05", from one hour on "1:01:05". */
export function formatMediaSeconds(length: number | null | undefined): string {
  const total = Math.max(0, Math.trunc(Number(length) || 0))
  const minutesAndSeconds = `${twoDigits(Math.floor(total / 60) % 60)}:${twoDigits(total % 60)}`
  return total < 3600 ? minutesAndSeconds : `${Math.floor(total / 3600)}:${minutesAndSeconds}`
}

/** The part of a file name before its last ".", in small letters; empty for names without one. */
export const baseName = (name: string): string => {
  const dot = name.lastIndexOf('.')
  return dot > 0 ? name.slice(0, dot).toLowerCase() : ''
}
