import { isNumber, isRecord, isText, parseJson } from '@common/checks'
import { todayLong } from '@common/dates'
import type { UploadSignature } from '@common/service/records'
import { textDigest } from '@common/service/signature'
import type { ClientEnvironment, Failed, Outcome, Refused } from '@web/services'
import type { DataContext } from '../context'
import type { MemoFile } from '../records'

/** An object store takes longer than the service for large files. */
const UPLOAD_TIMEOUT_MS = 120_000

/** A signature that is about to expire would do so on the way. */
const LEAST_REMAINING_SECONDS = 10

export interface UploadRequest {
  file: Blob & { name?: string }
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
  const stored = await storeFile(context, request)
  if (stored.kind !== 'done') return stored
  onProgress?.({ percent: 80 })
  await waitForApiSlot?.()
  const path = stored.data
  const registered = await services.ApiClient.put<MemoFile>(
    '/file/',
    { name: path.split('/').at(-1), size: file.size, path },
    { signal, silent: 'failures' },
  )
  // So that a memo written with this id finds its attachment at once.
  if (registered.kind === 'done') await database.files.put(registered.data)
  return registered
}

/** Answers the path of the stored file. */
async function storeFile(context: DataContext, request: UploadRequest): Promise<Outcome<string>> {
  const { file, onProgress, signal } = request
  const kept = keptSignature(context)
  const signed = kept ? done(kept) : await askForSignature(context, request)
  if (signed.kind !== 'done') return signed
  onProgress?.({ percent: 50 })
  if (!file.type) return refusedUpload()
  const path = objectPath(context, signed.data, file)
  const trouble = await postToStore(context, signed.data, path, file, signal)
  if (!trouble) return done(path)
  // By the store's clock it may have expired already, whatever the clock here says.
  forgetUploadSignature(context.services.environment)
  return kept && trouble.kind === 'refused' ? storeFile(context, request) : trouble
}

const done = <Data>(data: Data): Outcome<Data> => ({ kind: 'done', data, message: '' })

const SIGNATURE_KEY = 'oss_sign'

/** It lets files into the folder of one account: the service would refuse those of the next. */
export const forgetUploadSignature = ({ storage }: Pick<ClientEnvironment, 'storage'>): void =>
  storage.removeItem(SIGNATURE_KEY)

function keptSignature({ services }: DataContext): UploadSignature | null {
  const { storage, clock } = services.environment
  const kept = parseJson(storage.getItem(SIGNATURE_KEY))
  const isValid = isUploadSignature(kept) && kept.expire - LEAST_REMAINING_SECONDS > todayLong(clock.now())
  return isValid ? kept : null
}

async function askForSignature(
  { services }: DataContext,
  request: UploadRequest,
): Promise<Outcome<UploadSignature>> {
  const { signal, waitForApiSlot } = request
  await waitForApiSlot?.()
  const answer = await services.ApiClient.get<UploadSignature>(
    '/file/oss_signature',
    {},
    {
      signal,
      silent: 'failures',
    },
  )
  if (answer.kind === 'done')
    try {
      services.environment.storage.setItem(SIGNATURE_KEY, JSON.stringify(answer.data))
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
