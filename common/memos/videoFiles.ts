/** What the service takes of videos, and how they are named on their way there. */
import { isVideoFile, isVisualFile, type MediaFile } from './mediaFiles'

/** The largest video, whatever the service says. */
export const MAX_VIDEO_BYTES = 500 * 1024 * 1024
const LONGEST_NAME = 255
const DEFAULT_FORMATS = ['mp4', 'mov']

/** What the service answers about an account's files. */
export interface FileStorageInfo {
  /** Bytes. */
  used_storage: number
  max_storage: number
  video?: {
    enabled?: boolean
    original_enabled?: boolean
    max_cover_bytes?: number
    max_visual_files?: number
    formats?: string[]
    standard_profile?: Partial<VideoProfile>
  }
}

/** What a video becomes before it is sent. */
export interface VideoProfile {
  /** Pixels. */
  long_edge: number
  short_edge: number
  max_fps: number
  /** Bits a second. */
  video_bitrate: number
}

export interface VideoConfig {
  /** Videos may be sent as they are. */
  originalEnabled: boolean
  maxCoverBytes: number
  formats: string[]
  profile: VideoProfile
}

export function normalizeVideoConfig(info?: Partial<FileStorageInfo> | null): VideoConfig {
  const { original_enabled, max_cover_bytes, formats, standard_profile: profile } = info?.video ?? {}
  return {
    originalEnabled: Boolean(original_enabled),
    maxCoverBytes: max_cover_bytes || 5 * 1024 * 1024,
    formats: formats?.length ? formats : DEFAULT_FORMATS,
    profile: {
      long_edge: profile?.long_edge || 1280,
      short_edge: profile?.short_edge || 720,
      max_fps: profile?.max_fps || 30,
      video_bitrate: profile?.video_bitrate || 2_000_000,
    },
  }
}

/** The room that is left to an account; endless where the service names none. */
export function remainingStorageBytes(info?: Partial<FileStorageInfo> | null): number {
  const { max_storage, used_storage } = info ?? {}
  return Number.isFinite(max_storage) ? Math.max(0, max_storage! - (Number(used_storage) || 0)) : Infinity
}

/** What stands behind the last dot, in small letters. */
export const fileExtension = (name: string): string =>
  name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toLowerCase() : ''

export function isAcceptedVideoFormat(
  { name, type }: { name: string; type: string },
  formats: readonly string[] = [],
): boolean {
  const format = fileExtension(name) || /^video\/(.+)$/i.exec(type)?.[1]?.toLowerCase() || ''
  const isQuickTime = format === 'quicktime' || type === 'video/quicktime'
  const accepted = formats.length ? formats.map((one) => one.toLowerCase()) : DEFAULT_FORMATS
  return accepted.includes(isQuickTime ? 'mov' : format)
}

/** A name that is safe in a path, with the extension of what the video has become. */
export function safeVideoFileName(name: string, extension = 'mp4'): string {
  const base = (name || 'video').replace(/[/\\\u0000-\u001F]/g, '_').replace(/\.[^.]*$/, '') || 'video'
  const whole = `${base}.${extension}`
  if (whole.length <= LONGEST_NAME) return whole
  // Half an emoji at the end is no text that an address could hold.
  return `${whole.slice(0, LONGEST_NAME - 5).replace(/[\uD800-\uDBFF]$/, '')}.${extension}`
}

/** What a share card shows: pictures, and videos that have a cover. */
export const shareCardVisualFiles = <File extends MediaFile & { thumbnail_url?: string }>(
  files: readonly File[] = [],
): File[] => files.filter((file) => (isVideoFile(file) ? !!file.thumbnail_url : isVisualFile(file)))
