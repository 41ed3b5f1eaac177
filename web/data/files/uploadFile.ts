import { isNumber, isRecord, isText, parseJson } from '@common/checks'
import { todayLong } from '@common/dates'
import type { UploadSignature } from '@common/service/records'
import { textDigest } from '@common/service/signature'
import { fillText } from '@common/texts/define'
import uploadTexts from '@common/texts/uploads'
import type { ClientEnvironment, Failed, Outcome, Refused } from '@web/services'
import type { DataContext } from '../context'
import type { MemoFile } from '../records'

/** An object store takes longer than the service for large files. */
const UPLOAD_TIMEOUT_MS = 120_000

/** A signature that is about to expire would do so on the way. */
const LEAST_REMAINING_SECONDS = 10

export interface UploadRequest {
  file: Blob & { name?: string }
  /** What it is called from then on. Without it, the service calls it as the store does. */
  name?: string
  /** The film of a live photo, which would pass for a video of its own. */
  type?: 'live_photo'
  /** Names what the upload is for, where the service signs that apart. */
  scene?: string
  /** The slug of the memo that has the file already, for the log. */
  memo?: string
  /** Awaited before each request to the service, for callers that space them. */
  waitForApiSlot?: () => Promise<void>
  onProgress?: (progress: { percent: number }) => void
  signal?: AbortSignal
}

type Trouble = Refused | Failed

const isUploadSignature = (value: unknown): value is UploadSignature =>
  isRecord(value) && isText(value.host) && isText(value.dir) && isNumber(value.expire)

/**
 * Puts one file into the object store and registers it with the service. What goes wrong has a message for the user, and
 * one line in the log.
 */
export async function uploadFile(context: DataContext, request: UploadRequest): Promise<Outcome<MemoFile>> {
  const { services, database } = context
  const { file, type, onProgress, signal, waitForApiSlot } = request
  const stored = await storeFile(context, request)
  if (stored.kind !== 'done') return stored
  onProgress?.({ percent: 80 })
  await waitForApiSlot?.()
  const path = stored.data
  const name = request.name ?? path.split('/').at(-1)
  const registered = await services.ApiClient.put<MemoFile>(
    '/file/',
    { name, size: file.size, path, ...(type && { type }) },
    { signal, silent: 'failures' },
  )
  if (registered.kind !== 'done') return logUpload(context, request, 'registration', registered)
  // So that a memo written with this id finds its attachment at once.
  await database.files.put(registered.data)
  return registered
}

/** The one line that the log has of an upload that ended early: the memo, the file, the step and how it ended. */
export function logUpload<Kind extends Trouble>(
  { services }: DataContext,
  { file, memo, signal }: Pick<UploadRequest, 'memo' | 'signal'> & { file: { name?: string } },
  step: 'signature' | 'store' | 'registration' | 'video',
  trouble: Kind,
): Kind {
  const status = trouble.kind === 'refused' ? trouble.code : (trouble.status ?? trouble.reason)
  const { message } = trouble
  const what = memo ? '上传失败,跳过这个文件' : 'upload file failed'
  // A user's log holds errors alone, unless they chose otherwise: a lost connection is none.
  const level = trouble.kind === 'refused' ? 'error' : 'warn'
  if (!signal?.aborted)
    services.environment.log[level](`[UPLOAD] ${what}`, { memo, file: file.name, step, status, message })
  return trouble
}

/** Answers the path of the stored file. */
async function storeFile(context: DataContext, request: UploadRequest): Promise<Outcome<string>> {
  const { file, onProgress, scene } = request
  const kept = keptSignature(context, scene)
  const signed = kept ? done(kept) : await askForSignature(context, request)
  if (signed.kind !== 'done') return logUpload(context, request, 'signature', signed)
  onProgress?.({ percent: 50 })
  if (!file.type) return logUpload(context, request, 'store', refusal(context, file, 'unknown_type'))
  const path = objectPath(context, signed.data, file)
  const trouble = await postToStore(context, signed.data, path, request)
  if (!trouble) return done(path)
  // By the store's clock it may have expired already, whatever the clock here says.
  forgetUploadSignature(context.services.environment)
  if (kept && trouble.kind === 'refused') return storeFile(context, request)
  return logUpload(context, request, 'store', trouble)
}

const done = <Data>(data: Data): Outcome<Data> => ({ kind: 'done', data, message: '' })

const SIGNATURE_KEY = 'oss_sign'

const signatureKey = (scene?: string) => (scene ? `${SIGNATURE_KEY}_${scene}` : SIGNATURE_KEY)

/** They let files into the folder of one account: the service would refuse those of the next. */
export function forgetUploadSignature({ storage }: Pick<ClientEnvironment, 'storage'>): void {
  for (const key of storage.keys()) if (key.startsWith(SIGNATURE_KEY)) storage.removeItem(key)
}

function keptSignature({ services }: DataContext, scene?: string): UploadSignature | null {
  const { storage, clock } = services.environment
  const kept = parseJson(storage.getItem(signatureKey(scene)))
  const isValid = isUploadSignature(kept) && kept.expire - LEAST_REMAINING_SECONDS > todayLong(clock.now())
  return isValid ? kept : null
}

async function askForSignature(
  { services }: DataContext,
  { scene, signal, waitForApiSlot }: UploadRequest,
): Promise<Outcome<UploadSignature>> {
  await waitForApiSlot?.()
  const answer = await services.ApiClient.get<UploadSignature>(
    '/file/oss_signature',
    scene ? { scene } : {},
    { signal, silent: 'failures' },
  )
  if (answer.kind === 'done')
    try {
      services.environment.storage.setItem(signatureKey(scene), JSON.stringify(answer.data))
    } catch {
      // The storage is full: the next upload asks again.
    }
  return answer
}

function objectPath(
  { services }: DataContext,
  { dir }: UploadSignature,
  { name, size, type }: UploadRequest['file'],
) {
  const unique = textDigest(`${name ?? ''}${size}${services.environment.random.number()}`)
  return `${dir}/${unique}.${type.split('/')[1]}`
}

/** Answers what went wrong, or null. */
async function postToStore(
  context: DataContext,
  { host, policy, accessid, signature }: UploadSignature,
  path: string,
  { file, signal }: UploadRequest,
): Promise<Trouble | null> {
  const name = file.name ?? path.split('/').at(-1)!
  const form = new FormData()
  // The store reads nothing that comes after the file.
  const fields = {
    name,
    key: path,
    policy,
    OSSAccessKeyId: accessid,
    success_action_status: '201',
    signature,
  }
  for (const [field, value] of Object.entries(fields)) form.append(field, value)
  form.append('file', file, name)

  const { fetch, clock } = context.services.environment
  const timeout = new AbortController()
  const timer = clock.setTimeout(() => timeout.abort(), UPLOAD_TIMEOUT_MS)
  try {
    const signals = signal ? [signal, timeout.signal] : [timeout.signal]
    const { status } = await fetch(host, { method: 'POST', body: form, signal: AbortSignal.any(signals) })
    if (status === 201) return null
    const reason = REFUSALS[status]
    if (reason || status < 500) return refusal(context, file, reason ?? 'refused', status)
    return {
      kind: 'failed',
      reason: 'bad-status',
      status,
      message: textFor(context, file, 'refused', status),
    }
  } catch {
    return { kind: 'failed', reason: 'no-answer', message: textFor(context, file, 'no_connection') }
  } finally {
    clock.clearTimeout(timer)
  }
}

type Reason = keyof typeof uploadTexts.texts

/** What the statuses of an object store mean; all others below 500 are refusals too. */
const REFUSALS: Partial<Record<number, Reason>> = {
  401: 'not_allowed',
  403: 'not_allowed',
  413: 'too_large',
  507: 'store_full',
}

const textFor = ({ services }: DataContext, file: UploadRequest['file'], reason: Reason, status = 0) =>
  fillText(uploadTexts.texts[reason][services.page.language()], { name: file.name ?? '', status })

const refusal = (
  context: DataContext,
  file: UploadRequest['file'],
  reason: Reason,
  status = -1,
): Refused => ({
  kind: 'refused',
  code: status,
  message: textFor(context, file, reason, status),
  data: null,
})
