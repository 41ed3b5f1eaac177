/** Requests to the service as plain values, so that a test can change one part of a request and send it again. */
import { createHmac } from 'node:crypto'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { requestHash } from '@common/insight/requestHash'
import { LOCAL_SIGNING_SECRET } from '@common/pages/configuration'
import { textOf, writeQuery } from '@common/service/query'
import { signParameters, type Parameters } from '@common/service/signature'
import { LOCAL_SUPPORT_KEY, SUPPORT_APP_ID } from '@common/service/support'
import type { ServiceRequest } from '../../service/http/exchange'
import type { Service } from '../../service/startService'
import type { Database } from '../../service/storage/database'
import { endpoints } from '../../service/subjects'

export interface Step {
  /** As the endpoints name it: "GET /api/v1/memo/:slug". */
  route: string
  /** What the path names, and the fields. */
  values: Parameters
  /** What gives the right to ask. `bearer` travels in a header, the others like values. */
  keys: Record<string, string>
  /** How the body is written, where it is no JSON. */
  body?: 'file-form' | 'page-form' | 'bytes'
  file?: Blob
  headers?: Record<string, string>
}

export interface Answer {
  status: number
  text: string
  isRefusal: boolean
  /** What it says of itself, without its data. */
  verdict: string
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each endpoint has a shape of its own
  data: any
}

/** Every endpoint that there is, with the others of its subject. */
export const ROUTES = new Map(
  endpoints.flatMap(({ account, visitor, bare }) => {
    const routes = Object.keys({ ...account, ...visitor, ...bare })
    return routes.map((route) => [route, routes] as const)
  }),
)

export const namesInPath = (route: string): string[] => route.match(/(?<=\/:)\w+/g) ?? []

const isQueryValue = (value: unknown) => typeof value === 'string' || typeof value === 'number'

/** Writes and signs a step as a client would. */
export async function requestOf({ route, values, keys, body, file, headers }: Step): Promise<ServiceRequest> {
  const [method = '', pattern = ''] = route.split(' ')
  const { bearer = '', ...otherKeys } = keys
  const fields: Parameters = { ...values, ...otherKeys }
  const path = pattern.replace(/:(\w+)/g, (_, name: string) =>
    encodeURIComponent(Buffer.from(textOf(fields[name] ?? 1)).toString()),
  )
  for (const name of namesInPath(route)) delete fields[name]
  const signed = (parameters: Parameters) => ({
    ...parameters,
    sign: signParameters(parameters, LOCAL_SIGNING_SECRET),
  })
  async function request(query: Parameters, content: BodyInit | null, own: Record<string, string> = {}) {
    const written = new Response(content)
    return {
      method,
      url: `${path}?${writeQuery(query)}`,
      headers: {
        ...Object.fromEntries(written.headers),
        authorization: `Bearer ${bearer}`,
        ...own,
        ...headers,
      },
      body: new Uint8Array(await written.arrayBuffer()),
    }
  }

  if (body === 'bytes') return request(fields, file!)
  if (body === 'page-form') return request({}, new URLSearchParams(writeQuery(fields)))
  if (body === 'file-form') {
    const form = new FormData()
    const texts = Object.fromEntries(new URLSearchParams(writeQuery(fields)))
    for (const [name, text] of Object.entries(signed(texts))) form.set(name, text)
    form.set('file', file!)
    return request({}, form)
  }
  if (method === 'GET' && Object.values(fields).every(isQueryValue)) return request(signed(fields), null)

  const json = JSON.stringify(fields)
  const asJson = { 'content-type': 'application/json' }
  if (!path.startsWith('/api/v1/sdk/'))
    return request(signed({ request_hash: requestHash(method, path, json) }), json, asJson)
  const digest = createHmac('sha256', LOCAL_SUPPORT_KEY).update(Buffer.from(json).toString('base64'))
  const authorization = `Bearer ${digest.digest('hex')}`
  return request({}, json, { ...asJson, authorization, appid: String(SUPPORT_APP_ID), token: bearer })
}

function parse(text: string): { code?: number; message?: string; data?: unknown } | null {
  try {
    return JSON.parse(text) as object
  } catch {
    return null
  }
}

/** Reads the answer to its end. What the service throws would be a 500 on a socket, and is one here. */
export async function answerTo(service: Service, request: ServiceRequest): Promise<Answer> {
  let [status, text] = [500, '']
  try {
    const { body, ...response } = (await service.handle(request))!
    const pieces = typeof body === 'string' || body instanceof Uint8Array ? [body] : body
    for await (const piece of pieces) text += Buffer.from(piece).toString()
    // A socket refuses what a header can't hold.
    new Headers(response.headers).has('any')
    status = response.status
  } catch (error) {
    return { status, text, isRefusal: true, verdict: String(error), data: null }
  }
  const json = parse(text)
  const code = json?.code ?? 0
  const data = json?.code === undefined ? json : json.data
  return {
    status,
    text,
    isRefusal: status >= 400 || code !== 0,
    verdict: `${status} ${code} ${json?.message ?? ''}`,
    data,
  }
}

export async function jobsEnded(database: Database): Promise<void> {
  while (database.get("SELECT 1 FROM jobs WHERE status = 'running'")) await nextTurn()
}

/** Every row of every table, as "table: values". The word index is read as the words that it holds. */
export function rowsOf(database: Database): string[] {
  const tables = database.all<{ name: string }>(
    "SELECT name FROM pragma_table_list WHERE type IN ('table', 'virtual') AND name NOT LIKE 'sqlite_%'",
  )
  const readable = (_: string, value: unknown) =>
    value instanceof Uint8Array ? Buffer.from(value).toString() : value
  return tables.flatMap(({ name }) =>
    database.all(`SELECT * FROM ${name}`).map((row) => `${name}: ${JSON.stringify(row, readable)}`),
  )
}
