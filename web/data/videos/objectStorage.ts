/** What a video's upload asks of the object store. `service/files/videoUploads.ts` tells the requests. */
import type { ClientEnvironment } from '@web/services'
import { VideoError, type UploadCheckpoint } from './videoRecords'

const PART_BYTES = 2 * 1024 * 1024
const PARTS_AT_ONCE = 3
const TIMEOUT_MS = 120_000

/** Where the objects go, with the leave to put them there. It expires, and is never stored. */
export interface StorageTarget {
  endpoint: string
  security_token?: string
  credentials?: { security_token?: string }
}

export function objectStorage(
  { fetch, clock }: Pick<ClientEnvironment, 'fetch' | 'clock'>,
  target: StorageTarget,
  signal?: AbortSignal,
) {
  async function send(method: string, key: string, query = '', body?: Blob): Promise<Response> {
    const timeout = new AbortController()
    const timer = clock.setTimeout(() => timeout.abort(), TIMEOUT_MS)
    const token = (target.credentials ?? target).security_token
    try {
      // Bytes: the client's web view can't be trusted to send a piece of a Blob that lies in the database.
      const response = await fetch(`${target.endpoint}/${key}${query}`, {
        method,
        body: await body?.arrayBuffer(),
        headers: { Authorization: `Bearer ${token}`, ...(body?.type ? { 'Content-Type': body.type } : {}) },
        signal: AbortSignal.any(signal ? [signal, timeout.signal] : [timeout.signal]),
      })
      if (response.ok) return response
      throw new VideoError('failed', '', response.status >= 500)
    } catch (error) {
      throw error instanceof VideoError ? error : new VideoError('failed', '', true)
    } finally {
      clock.clearTimeout(timer)
    }
  }
  const queryOf = (uploadId: string) => `?uploadId=${encodeURIComponent(uploadId)}`

  return {
    put: (key: string, blob: Blob) => send('PUT', key, '', blob),

    /** Sends the parts that the checkpoint does not name. `keep` hears of each finished one before the next goes. */
    async multipartUpload(
      key: string,
      blob: Blob,
      from: UploadCheckpoint | null | undefined,
      keep: (checkpoint: UploadCheckpoint, fraction: number) => Promise<void>,
    ): Promise<void> {
      const { uploadId } = from ?? ((await (await send('POST', key, '?uploads')).json()) as UploadCheckpoint)
      const done = new Set(from?.doneParts)
      const count = Math.ceil(blob.size / PART_BYTES)
      const report = () => keep({ uploadId, doneParts: [...done] }, done.size / count)
      await report()

      const waiting = Array.from({ length: count }, (_, at) => at + 1).filter((part) => !done.has(part))
      const errors: unknown[] = []
      async function sendParts() {
        while (waiting.length && !errors.length) {
          const part = waiting.shift()!
          const bytes = blob.slice((part - 1) * PART_BYTES, part * PART_BYTES)
          await send('PUT', key, `${queryOf(uploadId)}&partNumber=${part}`, bytes)
          done.add(part)
          await report()
        }
      }
      // Parts that are under way when one fails still arrive, and count.
      const senders = Array.from({ length: PARTS_AT_ONCE }, () =>
        sendParts().catch((error) => errors.push(error)),
      )
      await Promise.all(senders)
      if (errors.length) throw errors[0]
      await send('POST', key, queryOf(uploadId))
    },

    abortMultipartUpload: (key: string, uploadId: string) => send('DELETE', key, queryOf(uploadId)),
  }
}
