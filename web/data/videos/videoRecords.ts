import type { VideoConfig } from '@common/memos/videoFiles'
import type { MemoFile } from '../records'

/**
 * All that is known of one picked video until the service has it. The row is written again and again, so it holds no
 * Blob: the video itself lies in `videoFiles`. Memos and drafts name it by their attachment's `videoRequestId`.
 */
export interface VideoUploadSession {
  requestId: string
  /** The user who picked it. The row stays while their work is set aside. */
  owner: unknown
  /** Epoch milliseconds. */
  pickedAt: number
  /** Name, size and time of change of the picked file. */
  fingerprint: string
  /** picked -> uploading (it is prepared) -> uploaded -> completed; "cancelled" waits until the service knows. */
  status: 'picked' | 'uploading' | 'uploaded' | 'completed' | 'cancelled'
  uploadMode: 'original' | 'standard'
  config: VideoConfig
  name: string
  seconds?: number | null
  cover?: { bytes: ArrayBuffer; extension: 'jpg' | 'png' }
  /** A small picture of the cover, as a data address. */
  coverUrl?: string
  /** The service's name for the upload, and where its objects go. */
  sessionId?: number | string
  ossPath?: string
  coverPath?: string
  coverUploaded?: boolean
  checkpoint?: UploadCheckpoint | null
  /** The service's record, once it is completed. */
  file?: MemoFile
}

export interface UploadCheckpoint {
  uploadId: string
  /** The numbers of the parts that the store has. */
  doneParts: number[]
}

/** Written once and never again: see `files/pickedFiles.ts`. */
export interface VideoFileRow {
  /** The request id for the picked file; `copyKey` for the transcoded copy that takes its place. */
  key: string
  blob: Blob
}

export type VideoErrorCode = 'disabled' | 'size' | 'format' | 'storage' | 'cancelled' | 'failed'

export type VideoUploadResult =
  | { ok: true; file: MemoFile }
  | {
      ok: false
      errorCode: VideoErrorCode
      message?: string
      /** Nobody refused the video: it is safe here, and another try may do. */
      canWait?: boolean
    }

export class VideoError extends Error {
  override name = 'VideoError'
  constructor(
    readonly code: VideoErrorCode,
    message = '',
    readonly canWait = false,
  ) {
    super(message)
  }
}
