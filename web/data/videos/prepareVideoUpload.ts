/** Decides what is uploaded of a picked video, and finds its cover. It runs in the worker. */
import { BlobSource, CanvasSink, Input, MP4, QTFF } from 'mediabunny'
import { isAcceptedVideoFormat } from '@common/memos/videoFiles'
import { AUDIO_BITRATE, canTranscodeVideo, probeVideoFile, transcodeVideo } from './transcodeVideo'
import { asJpeg, COVER_AT_SECONDS, coverOf } from './videoCover'
import type { VideoUploadSession } from './videoRecords'
import { estimateTranscodeMs, fitVideoSize, isH264OrH265Codec, type VideoProbe } from './videoRules'

/** Who would have to wait longer gets their video uploaded as it is. */
const LONGEST_TRANSCODE_MS = 60_000

type VideoJob = { video: Blob } & Pick<VideoUploadSession, 'name' | 'uploadMode' | 'config'>

interface PreparedVideo extends Pick<VideoUploadSession, 'seconds' | 'cover' | 'coverUrl'> {
  /** The transcoded MP4; missing where the picked file itself is uploaded. */
  copy?: ArrayBuffer
  /** For the log, which the worker has no way to. */
  notes: VideoNote[]
}

type VideoNote = [text: string, details: object]

/** Rejects for a video that can be neither transcoded nor sent as it is. */
async function planVideo({ video, name, uploadMode, config }: VideoJob) {
  const input = new Input({ source: new BlobSource(video), formats: [MP4, QTFF] })
  const probe = await probeVideoFile(input)
  const notes: VideoNote[] = []
  const isTranscoded = uploadMode === 'standard' && (await isWorthTranscoding())
  async function isWorthTranscoding() {
    const { size, type } = video
    const { codec } = probe
    if (!(await canTranscodeVideo(config.profile))) {
      notes.push(['压缩能力不可用，上传原视频', { name, size, type, codec }])
      return false
    }
    const ms = estimateTranscodeMs(probe, config.profile)
    notes.push(['压缩耗时预估', { name, size, ...probe, ms }])
    if (ms <= LONGEST_TRANSCODE_MS) return true
    notes.push(['压缩预估超过 1 分钟，上传原视频', { name, size, type, codec, ms }])
    return false
  }
  const isAccepted = isAcceptedVideoFormat({ name, type: video.type }, config.formats)
  if (!isTranscoded && !(isAccepted && isH264OrH265Codec(probe.codec))) throw new Error('format')
  return { input, probe, isTranscoded, notes }
}

export const isUsableVideo = (job: VideoJob): Promise<boolean> =>
  planVideo(job).then(
    () => true,
    () => false,
  )

export async function prepareVideoUpload(job: VideoJob): Promise<PreparedVideo> {
  const { input, probe, isTranscoded, notes } = await planVideo(job)
  const copy = isTranscoded ? await transcodeVideo(input, probe, job.config.profile) : undefined
  if (copy) notes.push(...(await notesOfCopy(job, input, probe, copy)))
  const seconds = Number.isFinite(probe.duration) ? Math.ceil(probe.duration) : null
  const picture = await extractVideoCover(input, probe.duration, job.config.maxCoverBytes).catch(() => null)
  return { copy, notes, seconds, ...(await coverOf(picture, job.config.maxCoverBytes)) }
}

/** What the video was, and what it has become. */
async function notesOfCopy(
  { video, name, config }: VideoJob,
  input: Input,
  { duration, ...picture }: VideoProbe,
  copy: ArrayBuffer,
): Promise<VideoNote[]> {
  const { max_fps, video_bitrate: bitrate } = config.profile
  const track = await input.getPrimaryAudioTrack()
  const sound = track && {
    codec: await track.getCodecParameterString(),
    sampleRate: await track.getSampleRate(),
    channels: await track.getNumberOfChannels(),
    bitrate: (await track.computePacketStats(300)).averageBitrate,
  }
  const sizes = fitVideoSize(picture.width, picture.height, config.profile)
  const smaller = { codec: 'avc1.42001f', ...sizes, fps: Math.min(picture.fps, max_fps), bitrate }
  const { size, type } = video
  return [
    ['压缩前视频的参数信息', { name, size, type, duration, video: picture, audio: sound }],
    [
      '压缩后视频的参数信息',
      {
        name,
        size: copy.byteLength,
        type: 'video/mp4',
        duration,
        video: smaller,
        audio: sound && { ...sound, codec: 'mp4a.40.2', bitrate: AUDIO_BITRATE },
      },
    ],
  ]
}

/** The picture that the file brings, or else one of its first frames. */
async function extractVideoCover(input: Input, duration: number, mostBytes: number): Promise<Blob | null> {
  const { images = [] } = await input.getMetadataTags()
  const art = images.find(
    ({ data, mimeType }) => /^image\/(png|jpeg)$/.test(mimeType) && data.length <= mostBytes,
  )
  if (art) return new Blob([art.data as Uint8Array<ArrayBuffer>], { type: art.mimeType })

  const track = (await input.getPrimaryVideoTrack())!
  const frames = new CanvasSink(track)
  const frame =
    (await frames.getCanvas(Math.min(COVER_AT_SECONDS, duration))) ??
    (await frames.getCanvas(await track.getFirstTimestamp()))
  return frame && asJpeg(frame.canvas as OffscreenCanvas)
}
