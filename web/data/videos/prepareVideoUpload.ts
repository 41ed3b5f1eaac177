/** Decides what is uploaded of a picked video, and finds its cover. It runs in the worker. */
import { BlobSource, CanvasSink, Input, MP4, QTFF } from 'mediabunny'
import { isAcceptedVideoFormat } from '@common/memos/videoFiles'
import { canTranscodeVideo, probeVideoFile, transcodeVideo } from './transcodeVideo'
import { asJpeg, COVER_AT_SECONDS, coverOf } from './videoCover'
import type { VideoUploadSession } from './videoRecords'
import { estimateTranscodeMs, isH264OrH265Codec } from './videoRules'

/** Who would have to wait longer gets their video uploaded as it is. */
const LONGEST_TRANSCODE_MS = 60_000

type VideoJob = { video: Blob } & Pick<VideoUploadSession, 'name' | 'uploadMode' | 'config'>

interface PreparedVideo extends Pick<VideoUploadSession, 'seconds' | 'cover' | 'coverUrl'> {
  /** The transcoded MP4; missing where the picked file itself is uploaded. */
  copy?: ArrayBuffer
}

/** Rejects for a video that can be neither transcoded nor sent as it is. */
async function planVideo({ video, name, uploadMode, config }: VideoJob) {
  const input = new Input({ source: new BlobSource(video), formats: [MP4, QTFF] })
  const probe = await probeVideoFile(input)
  const isTranscoded =
    uploadMode === 'standard' &&
    estimateTranscodeMs(probe, config.profile) <= LONGEST_TRANSCODE_MS &&
    (await canTranscodeVideo(config.profile))
  const isAccepted = isAcceptedVideoFormat({ name, type: video.type }, config.formats)
  if (!isTranscoded && !(isAccepted && isH264OrH265Codec(probe.codec))) throw new Error('format')
  return { input, probe, isTranscoded }
}

export const isUsableVideo = (job: VideoJob): Promise<boolean> =>
  planVideo(job).then(
    () => true,
    () => false,
  )

export async function prepareVideoUpload(job: VideoJob): Promise<PreparedVideo> {
  const { input, probe, isTranscoded } = await planVideo(job)
  const copy = isTranscoded ? await transcodeVideo(input, probe, job.config.profile) : undefined
  const seconds = Number.isFinite(probe.duration) ? Math.ceil(probe.duration) : null
  const picture = await extractVideoCover(input, probe.duration, job.config.maxCoverBytes).catch(() => null)
  return { copy, seconds, ...(await coverOf(picture, job.config.maxCoverBytes)) }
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
