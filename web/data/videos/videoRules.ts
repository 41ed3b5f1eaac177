/** What becomes of a video, worked out from its figures alone. */
import type { VideoProfile } from '@common/memos/videoFiles'
import { clamp } from '@common/numbers'

export interface VideoProbe {
  /** "avc1.64001f" */
  codec: string
  /** As it is shown: a video that lies on its side counts as turned upright. */
  width: number
  height: number
  fps: number
  /** Bits a second. */
  bitrate: number
  /** Seconds. */
  duration: number
}

const familyOf = (codec: string) => codec.split('.')[0]!.toLowerCase()
const isH265Codec = (codec: string) => ['hvc1', 'hev1'].includes(familyOf(codec))

export const isH264OrH265Codec = (codec: string): boolean =>
  /^avc[1-4]$/.test(familyOf(codec)) || isH265Codec(codec)

/** Never larger than the source, and with even sides, as the encoder needs them. */
export function fitVideoSize(width: number, height: number, { long_edge, short_edge }: VideoProfile) {
  const scale = Math.min(1, long_edge / Math.max(width, height), short_edge / Math.min(width, height))
  const even = (side: number) => Math.max(2, 2 * Math.round((side * scale) / 2))
  return { width: even(width), height: even(height) }
}

/** A plain 720p video at 30 frames a second is transcoded this many times faster than it plays. */
const PLAIN_SPEED = 8

export function estimateTranscodeMs(probe: VideoProbe, { max_fps, video_bitrate }: VideoProfile): number {
  const pixels = (probe.width * probe.height) / (1280 * 720)
  const frames = Math.min(probe.fps || max_fps, max_fps) / 30
  const codec = isH265Codec(probe.codec) ? 1.5 : 1
  const bits = probe.bitrate ? clamp(Math.sqrt(probe.bitrate / video_bitrate), 0.75, 2) : 1
  return Math.round((1000 * probe.duration * pixels * frames * codec * bits) / PLAIN_SPEED)
}
