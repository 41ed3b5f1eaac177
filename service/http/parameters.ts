import { readQuery } from '@common/service/query'
import type { Parameters } from '@common/service/signature'
import type { ServiceRequest } from './exchange'
import { readForm } from './form'

export interface ReceivedParameters {
  all: Parameters
  /** Those that the signature covers, with the signature itself. */
  signed: Parameters
}

/** Far more than any request needs, and far less than would overflow the stack of whoever walks through it. */
const DEEPEST_NESTING = 64
/** Room for a batch of many memos. Each costs time, and nobody else is answered meanwhile. */
const MOST_VALUES = 500_000

const [QUOTE, BACKSLASH, COMMA] = [0x22, 0x5c, 0x2c]
const OPENING = [0x5b, 0x7b]
const CLOSING = [0x5d, 0x7d]

/** Told by its signs alone, since reading what is out of all proportion takes longest. */
function isOutOfProportion(json: Uint8Array): boolean {
  let [depth, values, isInText] = [0, 0, false]
  for (let place = 0; place < json.length; place++) {
    const sign = json[place]!
    if (sign === QUOTE) isInText = !isInText
    else if (isInText) place += Number(sign === BACKSLASH)
    else if (CLOSING.includes(sign)) depth--
    else if (sign === COMMA) values++
    else if (OPENING.includes(sign)) {
      values++
      if (++depth > DEEPEST_NESTING) return true
    }
    if (values > MOST_VALUES) return true
  }
  return false
}

/** More than any form or query needs. Each costs time, and a signature sorts them. */
const MOST_FIELDS = 5000
const hasTooMany = (query: string) => query.split('&', MOST_FIELDS + 1).length > MOST_FIELDS

/**
 * Parameters travel in the query or in the body, and so does their signature. A body that is sent as it is
 * comes with a signed query beside it. Null when the body claims to be JSON and is not, or is out of all proportion.
 */
export function readParameters(request: ServiceRequest, query: string): ReceivedParameters | null {
  if (hasTooMany(query)) return null
  const inQuery = readQuery(query)
  if (request.headers['content-type']?.startsWith('application/x-www-form-urlencoded')) {
    const form = new TextDecoder().decode(request.body)
    if (hasTooMany(form)) return null
    const inForm = readQuery(form)
    return { all: { ...inQuery, ...inForm }, signed: 'sign' in inQuery ? inQuery : inForm }
  }
  if (!request.headers['content-type']?.includes('json') || request.body.length === 0)
    return { all: inQuery, signed: inQuery }
  if (isOutOfProportion(request.body)) return null
  let body: unknown
  try {
    body = JSON.parse(
      Buffer.from(request.body.buffer, request.body.byteOffset, request.body.length).toString(),
    )
  } catch {
    return null
  }
  const inBody = (typeof body === 'object' && !Array.isArray(body) ? (body ?? {}) : {}) as Parameters
  if (Object.keys(inBody).length > MOST_FIELDS) return null
  return { all: { ...inQuery, ...inBody }, signed: 'sign' in inQuery ? inQuery : inBody }
}

/** Beside a file they are the text fields of its form. Null when the request is no signed form. */
export async function readFormParameters(request: ServiceRequest): Promise<ReceivedParameters | null> {
  const form = await readForm(request)
  if (!form?.has('sign')) return null
  const texts: Parameters = {}
  form.forEach((value, name) => {
    if (typeof value === 'string') texts[name] = value
  })
  return { all: texts, signed: texts }
}
