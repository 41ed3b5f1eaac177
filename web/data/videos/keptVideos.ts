/** Videos that wait on this device for their upload. */
import { servicePath } from '@web/services'
import type { DataContext } from '../context'
import type { LocalDatabase } from '../database'
import { LEAST_LOCAL_ID, type MemoFile } from '../records'
import type { VideoUploadRequest } from './uploadMemoVideo'
import type { VideoUploadResult, VideoUploadSession } from './videoRecords'

/** The editor names a video in its draft a moment after it was kept. */
const NAMED_WITHIN_MS = 10_000

export const videoLock = (requestId: string): string => `kovra-video-${requestId}`

export const copyKey = (requestId: string): string => `${requestId}:copy`

const sessionsOfOwner = async ({ notes, videoUploadSessions }: LocalDatabase) => {
  const owner = (await notes.get('owner'))?.value
  return { owner, sessions: await videoUploadSessions.filter((row) => row.owner === owner).toArray() }
}

/** Keeps a picked video and answers its request id. A file whose upload broke off goes on under the id it has. */
export function keepVideo(
  { database, services }: DataContext,
  file: File,
  wish: Pick<VideoUploadSession, 'uploadMode' | 'config'>,
): Promise<string> {
  const { notes, videoUploadSessions, videoFiles } = database
  const { clock, random } = services.environment
  const fingerprint = [file.name, file.size, file.lastModified].join(':')
  return database.transaction('rw', notes, videoUploadSessions, videoFiles, async () => {
    const { owner, sessions } = await sessionsOfOwner(database)
    const pickedAt = clock.now()
    const begun = sessions.find(
      (row) => row.fingerprint === fingerprint && row.status !== 'completed' && row.status !== 'cancelled',
    )
    if (begun) {
      await videoUploadSessions.update(begun.requestId, { pickedAt })
      return begun.requestId
    }
    const requestId = random.uuid()
    await videoFiles.add({ key: requestId, blob: file })
    const { name } = file
    await videoUploadSessions.add({
      ...wish,
      requestId,
      owner,
      pickedAt,
      fingerprint,
      name,
      status: 'picked',
    })
    return requestId
  })
}

/** The video as it will be uploaded, or as it was picked until it is prepared. */
export async function getKeptVideo({ database }: DataContext, requestId: string): Promise<Blob | undefined> {
  const [copy, picked] = await database.videoFiles.bulkGet([copyKey(requestId), requestId])
  return (copy ?? picked)?.blob
}

/** The upload's code is loaded with the first video. */
export const uploadMemoVideo = (
  context: DataContext,
  request: VideoUploadRequest,
): Promise<VideoUploadResult> =>
  import('./uploadMemoVideo').then(
    (loaded) => loaded.uploadMemoVideo(context, request),
    () => ({ ok: false, errorCode: 'failed', canWait: true }),
  )

export const dropVideoFiles = ({ videoFiles }: LocalDatabase, requestId: string): Promise<void> =>
  videoFiles.bulkDelete([requestId, copyKey(requestId)])

/** Whether a memo, one in the recycle bin too, or a draft has the video. */
async function isAttached(
  database: LocalDatabase,
  requestId: string,
  exceptDraft?: string,
): Promise<boolean> {
  const isIt = (file: MemoFile) => file.videoRequestId === requestId
  const hasIt = ({ files }: { files?: MemoFile[] }) => !!files?.some(isIt)
  const { files, drafts, memos } = database
  return database.transaction('r', files, drafts, memos, async () => {
    if (await files.where('id').aboveOrEqual(LEAST_LOCAL_ID).filter(isIt).first()) return true
    if (await drafts.filter((draft) => draft.key !== exceptDraft && hasIt(draft)).first()) return true
    return !!(await memos.where('[deleted_at_long+created_at_long]').above([1, 0]).filter(hasIt).first())
  })
}

/** The editor with this draft gives the video up. It stays for a stored memo or another draft that has it. */
export async function cancelMemoVideoUpload(
  context: DataContext,
  requestId: string,
  draftId?: string,
): Promise<void> {
  if (!(await isAttached(context.database, requestId, draftId))) await discard(context, requestId)
}

/** An import names its videos only when they are uploaded. Another window may be at it. */
async function isWorkedOn({ services, state }: DataContext, requestId: string): Promise<boolean> {
  const { locks } = services.environment
  const isFree = async () => true
  return (
    state.runningVideos.has(requestId) ||
    (!!locks && !(await locks.hold(videoLock(requestId), isFree, { ifFree: true })))
  )
}

/** Removes the videos that nothing names any more, here and on the service. */
export async function sweepVideos(context: DataContext): Promise<void> {
  const { database, services } = context
  for (const { requestId, pickedAt, status } of (await sessionsOfOwner(database)).sessions) {
    const isYoung = Math.abs(services.environment.clock.now() - pickedAt) < NAMED_WITHIN_MS
    const isWanted = async () => (await isAttached(database, requestId)) || isWorkedOn(context, requestId)
    if (status === 'cancelled' || (!isYoung && !(await isWanted()))) await discard(context, requestId)
  }
}

async function discard({ database, services, state }: DataContext, requestId: string): Promise<void> {
  const { videoUploadSessions, videoFiles } = database
  state.runningVideos.get(requestId)?.abort()
  const session = await database.transaction('rw', videoUploadSessions, videoFiles, async () => {
    await dropVideoFiles(database, requestId)
    await videoUploadSessions.update(requestId, {
      status: 'cancelled',
      cover: undefined,
      coverUrl: undefined,
    })
    return videoUploadSessions.get(requestId)
  })
  if (session?.sessionId && !session.file) {
    if (state.isOffline) return
    const { abortUpload } = await import('./uploadMemoVideo')
    await abortUpload(services, session)
    const path = servicePath`/file/video/uploads/${session.sessionId}`
    const answer = await services.ApiClient.delete(path, {}, { silent: true })
    // The next sync tells the service again.
    if (answer.kind === 'failed') return services.environment.log.warn('cancel video session failed')
  }
  await videoUploadSessions.delete(requestId)
}

/** At sign-out: only the videos of work that is set aside stay. Call it inside the transaction that clears. */
export async function clearVideos(database: LocalDatabase): Promise<void> {
  const waiting: unknown[] = await database.setAside.toCollection().primaryKeys()
  for (const { requestId, owner } of await database.videoUploadSessions.toArray()) {
    if (waiting.includes(owner)) continue
    await dropVideoFiles(database, requestId)
    await database.videoUploadSessions.delete(requestId)
  }
}
