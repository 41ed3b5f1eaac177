/** Decides what is uploaded of a picked video, and finds its cover. It runs in the worker. */
import { BlobSource, CanvasSink, Input, MP4, QTFF } from 'mediabunny'
import { isAcceptedVideoFormat } from '@common/memos/videoFiles'
import { canTranscodeVideo, probeVideoFile, transcodeVideo } from './transcodeVideo'
import type { VideoUploadSession } from './videoRecords'
import { estimateTranscodeMs, isH264OrH265Codec } from './videoRules'

/** Who would have to wait longer gets their video uploaded as it is. */
const LONGEST_TRANSCODE_MS = 60_000
const COVER_AT_SECONDS = 1
const COVER_QUALITY = 0.85
const THUMBNAIL_PIXELS = 320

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
  if (!picture) return { copy, seconds }
  const cover = {
    bytes: await picture.arrayBuffer(),
    extension: picture.type === 'image/png' ? 'png' : 'jpg',
  } as const
  return { copy, seconds, cover, coverUrl: await thumbnailOf(picture).catch(() => undefined) }
}

/** The picture that the file brings, or else one of its first frames. */
async function extractVideoCover(input: Input, duration: number, mostBytes: number): Promise<Blob | null> {
  const fits = (size: number) => size > 0 && size <= mostBytes
  const { images = [] } = await input.getMetadataTags()
  const art = images.find(({ data, mimeType }) => /^image\/(png|jpeg)$/.test(mimeType) && fits(data.length))
  if (art) return new Blob([art.data as Uint8Array<ArrayBuffer>], { type: art.mimeType })

  const track = (await input.getPrimaryVideoTrack())!
  const frames = new CanvasSink(track)
  const frame =
    (await frames.getCanvas(Math.min(COVER_AT_SECONDS, duration))) ??
    (await frames.getCanvas(await track.getFirstTimestamp()))
  const picture = frame && (await asJpeg(frame.canvas as OffscreenCanvas))
  return picture && fits(picture.size) ? picture : null
}

const asJpeg = (canvas: OffscreenCanvas) =>
  canvas.convertToBlob({ type: 'image/jpeg', quality: COVER_QUALITY })

/** Small enough to stand in the row of a memo or draft, as a data address. */
async function thumbnailOf(picture: Blob): Promise<string> {
  const bitmap = await createImageBitmap(picture)
  const scale = Math.min(1, THUMBNAIL_PIXELS / Math.max(bitmap.width, bitmap.height))
  const canvas = new OffscreenCanvas(Math.ceil(bitmap.width * scale), Math.ceil(bitmap.height * scale))
  canvas.getContext('2d')!.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  const bytes = new Uint8Array(await (await asJpeg(canvas)).arrayBuffer())
  return `data:image/jpeg;base64,${btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))}`
}
