/** Makes a small H.264 and AAC copy of a video. It runs in the worker. */
import {
  BufferTarget,
  canEncodeAudio,
  canEncodeVideo,
  Conversion,
  type Input,
  type InputTrack,
  Mp4OutputFormat,
  Output,
} from 'mediabunny'
import type { VideoProfile } from '@common/memos/videoFiles'
import { fitVideoSize, type VideoProbe } from './videoRules'

export const AUDIO_BITRATE = 128_000
const KEY_FRAME_SECONDS = 2
/** A video of 30 frames a second is seldom measured as exactly that. */
const FPS_TOLERANCE = 1

export async function canTranscodeVideo({ video_bitrate }: VideoProfile): Promise<boolean> {
  const answers = await Promise.all([
    canEncodeVideo('avc', { width: 1280, height: 720, bitrate: video_bitrate }),
    canEncodeAudio('aac', { sampleRate: 48_000, numberOfChannels: 2, bitrate: AUDIO_BITRATE }),
  ]).catch(() => [false])
  return answers.every(Boolean)
}

/** Rejects for a file without a picture, or one that can't be read. */
export async function probeVideoFile(input: Input): Promise<VideoProbe> {
  const track = await input.getPrimaryVideoTrack()
  if (!track) throw new Error('no video track')
  const { packetCount, averagePacketRate, averageBitrate } = await track.computePacketStats(300)
  if (!packetCount) throw new Error('no video frames')
  return {
    codec: (await track.getCodecParameterString()) ?? '',
    width: await track.getDisplayWidth(),
    height: await track.getDisplayHeight(),
    fps: averagePacketRate,
    bitrate: averageBitrate,
    duration: await track.computeDuration(),
  }
}

export async function transcodeVideo(
  input: Input,
  probe: VideoProbe,
  profile: VideoProfile,
): Promise<ArrayBuffer> {
  const wanted: (InputTrack | null)[] = [
    await input.getPrimaryVideoTrack(),
    await input.getPrimaryAudioTrack(),
  ]
  const target = new BufferTarget()
  const conversion = await Conversion.init({
    input,
    output: new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target }),
    video: (track) => ({
      discard: !wanted.includes(track),
      ...fitVideoSize(probe.width, probe.height, profile),
      fit: 'fill',
      codec: 'avc',
      bitrate: profile.video_bitrate,
      frameRate: probe.fps > profile.max_fps + FPS_TOLERANCE ? profile.max_fps : undefined,
      keyFrameInterval: KEY_FRAME_SECONDS,
      // The picture itself is turned upright: not every player heeds the note that it lies on its side.
      allowTransformationMetadata: false,
    }),
    audio: (track) => ({ discard: !wanted.includes(track), codec: 'aac', bitrate: AUDIO_BITRATE }),
    // Where it was filmed stays on the device.
    tags: {},
    showWarnings: false,
  })
  // The conversion would go on without a track that it can't encode, and make a silent video.
  const lost = conversion.discardedTracks.find(({ track }) => wanted.includes(track))
  if (lost) throw new Error(`${lost.track.type} track: ${lost.reason}`)
  await conversion.execute()
  return target.buffer!
}
