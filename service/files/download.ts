import { setTimeout as sleep } from 'node:timers/promises'
import { RawAnswer } from '../http/answers'
import type { ServiceResponse } from '../http/exchange'
import type { Call, Endpoints } from '../http/routes'
import { isSigned } from './addresses'
import { findObject, readObject, SMALL, type StoredObject } from './objects'
import { smallPicture } from './smallPictures'

const SHOWN = /^(image|audio|video)\//
/** Pictures that can hold scripts. */
const ACTIVE = 'image/svg+xml'

/**
 * A page has six connections for all that it asks. Who would hold one for longer is sent to the same address again, over
 * another one, and lets others pass. Browsers go along with twenty such answers.
 */
const LONGEST_HELD_MS = 2000
const MOST_RETURNS = 18

/** The answer where lists can't show anything of a picture, which opens by itself all the same. */
const NOTHING_FOR_LISTS = 415

const notThere = (status: number): RawAnswer => new RawAnswer({ status, headers: {}, body: '' })

const holdsAddress = ({ backend, fields }: Call, path: string) =>
  isSigned(backend, path, fields.integer('Expires') ?? 0, fields.text('Signature'))

/** Sends a stored file to whoever holds a signed address of it. */
function download(call: Call): RawAnswer {
  const path = `${call.path.folder}/${call.path.name}`
  return holdsAddress(call, path) ? send(call, findObject(call.backend, path)) : notThere(403)
}

async function downloadSmall(call: Call): Promise<RawAnswer> {
  const path = `${call.path.folder}/${call.path.name}`
  if (!holdsAddress(call, path + SMALL)) return notThere(403)
  const returns = call.fields.integer('returns') ?? 0
  const made = smallPicture(call.backend, path)
  const held = sleep(LONGEST_HELD_MS, 'later' as const, { ref: false })
  const small = await (returns < MOST_RETURNS ? Promise.race([made, held]) : made)
  if (small === 'later') {
    const location = `${call.request.url.replace(/&returns=\d+/, '')}&returns=${returns + 1}`
    return new RawAnswer({
      status: 307,
      headers: { location, connection: 'close', 'cache-control': 'no-store' },
      body: '',
    })
  }
  // Never the whole one in its place: some take gigabytes to show.
  return small ? send(call, small) : notThere(NOTHING_FOR_LISTS)
}

function send({ backend, request }: Call, object: StoredObject | null): RawAnswer {
  if (!object) return notThere(404)

  const isShown = SHOWN.test(object.type) && object.type !== ACTIVE
  const headers: Record<string, string> = {
    'content-type': object.type || 'application/octet-stream',
    'content-disposition': isShown ? 'inline' : 'attachment',
    'x-content-type-options': 'nosniff',
    'content-security-policy': "default-src 'none'; sandbox",
    'cache-control': 'private, max-age=86400, immutable',
    'accept-ranges': 'bytes',
  }
  const range = readRange(request.headers.range, object.size)
  if (range === 'outside')
    return new RawAnswer({ status: 416, headers: { 'content-range': `bytes */${object.size}` }, body: '' })
  const { start, end } = range ?? { start: 0, end: object.size }
  headers['content-length'] = String(end - start)
  if (range) headers['content-range'] = `bytes ${start}-${end - 1}/${object.size}`
  const response: ServiceResponse = {
    status: range ? 206 : 200,
    headers,
    body: request.method === 'HEAD' ? '' : readObject(backend, object.path, start, end),
  }
  return new RawAnswer(response)
}

/** Players ask for pieces: "bytes=0-", "bytes=100-199", "bytes=-500". */
function readRange(
  header: string | undefined,
  size: number,
): { start: number; end: number } | 'outside' | null {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? []
  if (from === undefined || (!from && !to)) return null
  const start = from ? Number(from) : Math.max(size - Number(to), 0)
  const end = from && to ? Math.min(Number(to) + 1, size) : size
  return start < end ? { start, end } : 'outside'
}

export const downloadEndpoints: Endpoints = {
  bare: {
    'GET /files/:folder/:name': download,
    'HEAD /files/:folder/:name': download,
    [`GET /files/:folder/:name${SMALL}`]: downloadSmall,
  },
}
