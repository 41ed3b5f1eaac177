/**
 * Turns a kept video into a file of the service. Each step notes its result in the video's row before the next
 * begins, so whoever tries again, an editor or the sync, in this window or after a restart, does only what is left:
 *
 *     picked -> (transcode, cover) -> uploading -> (session, cover, parts) -> uploaded -> (complete) -> completed
 *
 * One window works on a video at a time. A row that is gone or cancelled ends the work at its next step.
 */
import { isNumber, isRecord } from '@common/checks'
import {
  fileExtension,
  remainingStorageBytes,
  safeVideoFileName,
  type FileStorageInfo,
} from '@common/memos/videoFiles'
import { servicePath, type Outcome, type Services } from '@web/services'
import type { DataContext } from '../context'
import type { MemoFile } from '../records'
import { copyKey, dropVideoFiles, getKeptVideo, videoLock } from './keptVideos'
import { objectStorage, type StorageTarget } from './objectStorage'
import { coverByPlayer } from './videoCover'
import { VideoError, type VideoUploadResult, type VideoUploadSession } from './videoRecords'
import { askVideoWorker } from './askVideoWorker'

/** One video at a time: of two, the client's web view draws frames of one into the other, or black ones. */
const PREPARING = 'kovra-video-preparing'

export interface VideoUploadRequest {
  requestId: string
  /** The share of the bytes that have arrived, from 0 to 1. */
  onProgress?: (fraction: number) => void
  onPrepared?: (prepared: Pick<MemoFile, 'seconds' | 'coverUrl'>) => void
  /** Stops the work; the video stays. */
  signal?: AbortSignal
}

interface OpenedSession {
  id: number | string
  path?: string
  cover_path?: string
  oss?: StorageTarget & { path?: string; cover_path?: string }
}

/** The service no longer knows the upload: it has expired, for instance. */
class SessionGone extends VideoError {}

/** Never rejects, and shows nothing. */
export async function uploadMemoVideo(
  context: DataContext,
  request: VideoUploadRequest,
): Promise<VideoUploadResult> {
  const { requestId } = request
  const { locks, log } = context.services.environment
  const { runningVideos } = context.state
  const cancel = runningVideos.get(requestId) ?? new AbortController()
  runningVideos.set(requestId, cancel)
  const signal = AbortSignal.any(request.signal ? [request.signal, cancel.signal] : [cancel.signal])
  const run = () => new VideoUpload(context, request, signal).run()
  try {
    return { ok: true, file: (await (locks ? locks.hold(videoLock(requestId), run) : run()))! }
  } catch (error) {
    if (cancel.signal.aborted) return { ok: false, errorCode: 'cancelled' }
    if (signal.aborted) return { ok: false, errorCode: 'failed', canWait: true }
    if (error instanceof VideoError)
      return { ok: false, errorCode: error.code, message: error.message, canWait: error.canWait }
    log.error('video upload failed', error)
    return { ok: false, errorCode: 'failed', canWait: true }
  } finally {
    runningVideos.delete(requestId)
  }
}

class VideoUpload {
  private session!: VideoUploadSession
  /** As the service handed it out with a new session. */
  private target: StorageTarget | undefined

  constructor(
    private readonly context: DataContext,
    private readonly request: VideoUploadRequest,
    private readonly signal: AbortSignal,
  ) {}

  async run(): Promise<MemoFile> {
    const { context, request } = this
    const { database } = context
    const session = await database.videoUploadSessions.get(request.requestId)
    if (!session || session.status === 'cancelled') throw new VideoError('failed')
    if (session.file) return session.file
    this.session = session
    if (session.status === 'picked') {
      const { locks } = context.services.environment
      const prepare = () => this.prepare()
      await (locks ? locks.hold(PREPARING, prepare) : prepare())
    }
    const { seconds, coverUrl } = this.session
    request.onPrepared?.({ seconds, coverUrl })
    if (context.state.isOffline) throw new VideoError('failed', '', true)

    const video = await this.video()
    const record = await this.send(video).catch(async (error: unknown) => {
      if (!(error instanceof SessionGone)) throw error
      await this.note({ status: 'uploading', sessionId: undefined, checkpoint: null, coverUploaded: false })
      return this.send(video)
    })
    const file = { ...record, name: record.name ?? this.session.name, seconds: record.seconds ?? seconds }
    await database.transaction(
      'rw',
      database.videoUploadSessions,
      database.videoFiles,
      database.files,
      async () => {
        await this.note({ status: 'completed', file, cover: undefined })
        await dropVideoFiles(database, request.requestId)
        // So that a memo written with this id finds its attachment at once.
        await database.files.put(file)
      },
    )
    return file
  }

  private async video(): Promise<Blob> {
    const video = await getKeptVideo(this.context, this.request.requestId)
    if (!video) throw new VideoError('failed')
    return video
  }

  private async note(changes: Partial<VideoUploadSession>): Promise<void> {
    const changed = await this.context.database.videoUploadSessions
      .where('requestId')
      .equals(this.request.requestId)
      .filter(({ status }) => status !== 'cancelled')
      .modify((row) => void Object.assign(row, changes))
    if (!changed) throw new VideoError('cancelled')
    Object.assign(this.session, changes)
  }

  private async prepare(): Promise<void> {
    const { database, services } = this.context
    const { requestId, name, uploadMode, config } = this.session
    const picked = await this.video()
    const job = { video: picked, name, uploadMode, config }
    const { log } = services.environment
    const prepared = await askVideoWorker('prepareVideoUpload', job, this.signal).catch((error) => {
      if (error instanceof VideoError) throw error
      log.warn('video transcode failed', String(error))
      throw new VideoError('format')
    })
    const { copy, notes, ...found } = prepared
    for (const [text, details] of notes) log.info(text, details)
    const cover = found.cover ? {} : await coverByPlayer(picked, config.maxCoverBytes)
    const extension = !copy && fileExtension(name) === 'mov' && uploadMode === 'original' ? 'mov' : 'mp4'
    await database.transaction('rw', database.videoUploadSessions, database.videoFiles, async () => {
      await this.note({ ...found, ...cover, status: 'uploading', name: safeVideoFileName(name, extension) })
      if (!copy) return
      await database.videoFiles.put({
        key: copyKey(requestId),
        blob: new Blob([copy], { type: 'video/mp4' }),
      })
      await database.videoFiles.delete(requestId)
    })
  }

  private ask<Data>(method: 'GET' | 'POST', path: string, parameters = {}): Promise<Outcome<Data>> {
    return this.context.services.ApiClient.call(method, path, parameters, {
      silent: true,
      signal: this.signal,
    })
  }

  private get path(): string {
    return servicePath`/file/video/uploads/${this.session.sessionId!}`
  }

  private async send(video: Blob): Promise<MemoFile> {
    if (!this.session.sessionId) await this.open(video)
    if (this.session.status !== 'uploaded')
      await this.store(video).catch((error: unknown) => {
        if (!this.session.checkpoint || error instanceof SessionGone || this.signal.aborted) throw error
        // Once more, with fresh credentials: they may have expired on the way.
        return this.store(video)
      })
    return this.complete(video)
  }

  private async checkRoom(video: Blob, message = ''): Promise<void> {
    const info = await this.ask<FileStorageInfo>('GET', '/file/my_info')
    if (info.kind !== 'done') return
    if (info.data?.video?.enabled === false) throw new VideoError('disabled')
    if (video.size > remainingStorageBytes(info.data)) throw new VideoError('storage', message)
  }

  private async open(video: Blob): Promise<void> {
    await this.checkRoom(video)
    const { requestId, uploadMode, name, cover } = this.session
    // Not stopped on the way: a session whose id nobody learns could not be removed.
    const answer = await this.context.services.ApiClient.post<OpenedSession>(
      '/file/video/uploads',
      { request_id: requestId, upload_mode: uploadMode, name, cover_extension: cover?.extension },
      { silent: true },
    )
    if (answer.kind !== 'done' || !answer.data)
      throw new VideoError('failed', answer.message, answer.kind === 'failed')
    const { id, oss, path, cover_path } = answer.data
    this.target = oss
    try {
      await this.note({ sessionId: id, ossPath: oss?.path ?? path, coverPath: oss?.cover_path ?? cover_path })
    } catch (error) {
      await this.context.services.ApiClient.delete(
        servicePath`/file/video/uploads/${id}`,
        {},
        { silent: true },
      )
      throw error
    }
  }

  private async credentials(): Promise<StorageTarget> {
    const { target } = this
    this.target = undefined
    if (target) return target
    const answer = await this.ask<StorageTarget>('POST', `${this.path}/credentials`)
    if (answer.kind === 'done') return answer.data
    throw answer.kind === 'refused'
      ? new SessionGone('failed', answer.message)
      : new VideoError('failed', answer.message, true)
  }

  private async store(video: Blob): Promise<void> {
    const { environment } = this.context.services
    const storage = objectStorage(environment, await this.credentials(), this.signal)
    const { cover, coverPath, coverUploaded, ossPath, checkpoint } = this.session
    if (cover && coverPath && !coverUploaded) {
      const type = cover.extension === 'png' ? 'image/png' : 'image/jpeg'
      await storage.put(coverPath, new Blob([cover.bytes], { type })).then(
        () => this.note({ coverUploaded: true }),
        () => environment.log.warn('video cover upload failed'),
      )
    }
    let isWhole = false
    try {
      await storage.multipartUpload(ossPath!, video, checkpoint, (reached, fraction) => {
        isWhole = fraction === 1
        this.request.onProgress?.(fraction)
        return this.note({ checkpoint: reached })
      })
      await this.note({ status: 'uploaded' })
    } catch (error) {
      // The store also refuses to join parts that it has joined already. The completion tells which it is.
      const mayBeJoined = isWhole && error instanceof VideoError && error.code === 'failed' && !error.canWait
      if (!mayBeJoined) throw error
    }
  }

  private async complete(video: Blob): Promise<MemoFile> {
    const has_cover = this.session.coverUploaded ? 1 : undefined
    const answer = await this.ask('POST', `${this.path}/complete`, { supports_video: 1, has_cover })
    const state = answer.kind === 'failed' ? await this.ask('GET', this.path) : answer
    const file = state.kind === 'done' && completedFile(state.data)
    if (file) return file
    if (answer.kind === 'failed') throw new VideoError('failed', answer.message, true)
    await this.checkRoom(video, answer.message)
    // Parts that the store has joined are not sent again, unless the service has forgotten them.
    const isKept = this.session.status === 'uploaded' && (await this.ask('GET', this.path)).kind !== 'refused'
    throw isKept ? new VideoError('failed', answer.message) : new SessionGone('failed', answer.message)
  }
}

/** The service names a completed file in one of three ways. */
function completedFile(data: unknown): MemoFile | null {
  if (!isRecord(data)) return null
  if (isRecord(data.file) && data.file.id) return data.file as unknown as MemoFile
  if (data.type === 'video' && data.id) return data as unknown as MemoFile
  return isNumber(data.file_id) ? ({ id: data.file_id, type: 'video' } as MemoFile) : null
}

/** Has the object store forget the parts that it got. */
export async function abortUpload({ ApiClient, environment }: Services, session: VideoUploadSession) {
  const { sessionId, ossPath, checkpoint } = session
  if (!sessionId || !ossPath || !checkpoint) return
  const path = servicePath`/file/video/uploads/${sessionId}/credentials`
  const target = await ApiClient.post<StorageTarget>(path, {}, { silent: true })
  if (target.kind !== 'done') return
  await objectStorage(environment, target.data)
    .abortMultipartUpload(ossPath, checkpoint.uploadId)
    .catch(() => environment.log.warn('abort video upload failed'))
}
