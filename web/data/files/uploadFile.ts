import { isNumber, isRecord, isText } from '@common/checks'
import { todayLong } from '@common/dates'
import type { UploadSignature } from '@common/service/records'
import { textDigest } from '@common/service/signature'
import type { Failed, Outcome, Refused, RequestOptions } from '@web/services'
import type { DataContext } from '../context'
import type { MemoFile } from '../records'

/** An object store takes longer than the service for large files. */
const UPLOAD_TIMEOUT_MS = 120_000

/** A signature that is about to expire would do so on the way. */
const LEAST_REMAINING_SECONDS = 10

export interface UploadRequest {
  file: Blob & { name?: string }
  /** What the upload is for; the service may sign uploads differently for some purposes. */
  scene?: string
  /** Awaited before each request to the service, for callers that space them. */
  waitForApiSlot?: () => Promise<void>
  onProgress?: (progress: { percent: number }) => void
  signal?: AbortSignal
}

const isUploadSignature = (value: unknown): value is UploadSignature =>
  isRecord(value) && isText(value.host) && isText(value.dir) && isNumber(value.expire)

/** Puts one file into the object store and registers it with the service. */
export async function uploadFile(context: DataContext, request: UploadRequest): Promise<Outcome<MemoFile>> {
  const { services, database } = context
  const { file, onProgress, signal, waitForApiSlot } = request
  const options: RequestOptions = { signal, silent: 'failures' }
  const signed = await uploadSignature(context, request, options)
  if (signed.kind !== 'done') return signed
  onProgress?.({ percent: 50 })
  if (!file.type) return refusedUpload()

  const path = objectPath(context, signed.data, file)
  const trouble = await postToStore(context, signed.data, path, file, signal)
  if (trouble) return trouble
  onProgress?.({ percent: 80 })
  await waitForApiSlot?.()
  const registered = await services.ApiClient.put<MemoFile>(
    '/file/',
    { name: path.split('/').at(-1), size: file.size, path },
    options,
  )
  // So that a memo written with this id finds its attachment at once.
  if (registered.kind === 'done') await database.files.put(registered.data)
  return registered
}

async function uploadSignature(
  { services }: DataContext,
  { scene, waitForApiSlot }: UploadRequest,
  options: RequestOptions,
): Promise<Outcome<UploadSignature>> {
  const { storage, clock } = services.environment
  const key = scene ? `oss_sign_${scene}` : 'oss_sign'
  const kept = parse(storage.getItem(key))
  if (isUploadSignature(kept) && kept.expire - LEAST_REMAINING_SECONDS > todayLong(clock.now()))
    return { kind: 'done', data: kept, message: '' }
  await waitForApiSlot?.()
  const answer = await services.ApiClient.get<UploadSignature>(
    '/file/oss_signature',
    scene ? { scene } : {},
    options,
  )
  if (answer.kind === 'done') storage.setItem(key, JSON.stringify(answer.data))
  return answer
}

function parse(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null')
  } catch {
    return null
  }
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
  { services }: DataContext,
  { host, policy, accessid, signature }: UploadSignature,
  path: string,
  file: UploadRequest['file'],
  signal?: AbortSignal,
): Promise<Refused | Failed | null> {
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

  const { fetch, clock } = services.environment
  const timeout = new AbortController()
  const timer = clock.setTimeout(() => timeout.abort(), UPLOAD_TIMEOUT_MS)
  try {
    const signals = signal ? [signal, timeout.signal] : [timeout.signal]
    const { status } = await fetch(host, { method: 'POST', body: form, signal: AbortSignal.any(signals) })
    if (status === 201) return null
    return status < 500
      ? refusedUpload()
      : { kind: 'failed', reason: 'bad-status', status, message: UPLOAD_FAILED }
  } catch {
    return { kind: 'failed', reason: 'no-answer', message: UPLOAD_FAILED }
  } finally {
    clock.clearTimeout(timer)
  }
}

const UPLOAD_FAILED = 'upload file failed'

const refusedUpload = (): Refused => ({ kind: 'refused', code: -1, message: UPLOAD_FAILED, data: null })
