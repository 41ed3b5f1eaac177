/*
 * Turns a plan into a request ready for sending, but sends nothing itself. `buildRequest` adds the
 * common parameters, the signature and the headers, then hands over to `writeRequest`, which takes
 * its parameters as they are and lets `writeBody` choose between body and address. The signature
 * covers a timestamp, so a plan that is sent again has to be built again.
 */
import { writeQuery } from '@common/service/query'
import type { Parameters } from '@common/service/signature'
import type { ClientEnvironment, PageState } from '../environment'
import { withQuery } from './addresses'
import type { Method, RequestOptions } from './apiClient'
import type { HttpRequest } from './http'
import { buildCommonHeaders, prepareParams } from './parameters'

const JSON_TYPE = 'application/json'
const FORM_TYPE = 'application/x-www-form-urlencoded'
const TIMEOUT = 60_000
/**
 * Milliseconds, like `TIMEOUT`. Applies when a file is sent and the caller sets no timeout.
 */
const UPLOAD_TIMEOUT = 120_000

export interface RequestPlan {
  method: Method
  address: string
  /** As the caller named it. */
  path: string
  parameters: Parameters
  options: RequestOptions
}

/** Writes a request, signed for this moment. Only the service's own addresses may be given a token. */
export function buildRequest(
  environment: ClientEnvironment,
  page: PageState,
  plan: RequestPlan,
  token: string,
): HttpRequest {
  const { method, address, path, parameters, options } = plan
  // `path` goes along because the parameters depend on it: for `/user/me` the caller's own are
  // left out.
  const prepared = prepareParams(environment, parameters, path, options)
  // Later entries win, so a caller's header replaces a common one or the token of the same name.
  // An empty token leaves `Authorization` out altogether.
  const headers = {
    ...(token ? { Authorization: `Bearer ${token}` } : {}),
    ...buildCommonHeaders(environment, page),
    ...options.headers,
  }
  return writeRequest(method, address, prepared, { ...options, headers })
}

/** Puts the parameters where the method wants them: into the body, or into the address. */
export function writeRequest(
  method: Method,
  address: string,
  parameters: Parameters,
  options: RequestOptions,
): HttpRequest {
  const { body, type, inQuery } = writeBody(method, parameters, options)
  // A `Content-Type` from the caller overrides the one that `writeBody` chose.
  return {
    method,
    address: inQuery ? withQuery(address, writeQuery(parameters)) : address,
    body,
    headers: { ...(type ? { 'Content-Type': type } : {}), ...options.headers },
    timeout: options.timeout ?? (options.file ? UPLOAD_TIMEOUT : TIMEOUT),
    signal: options.signal,
  }
}

interface WrittenBody {
  body?: string | FormData
  /** Left out where the platform names it. */
  type?: string
  /** Where the parameters go that the body does not hold. */
  inQuery: boolean
}

/**
 * The order decides when several options are set: a file beats `isForm`, which beats `rawBody`,
 * and all three apply whatever the method. A form with a file names no type, because the platform
 * must add the boundary to it.
 */
function writeBody(method: Method, parameters: Parameters, options: RequestOptions): WrittenBody {
  if (options.file) return { body: writeForm(parameters, options.file), inQuery: false }
  if (options.isForm) return { body: writeQuery(parameters), type: FORM_TYPE, inQuery: false }
  // Compared with `undefined`, so an empty string still counts as a body. The signed parameters
  // have no room in it and travel in the address.
  if (options.rawBody !== undefined) return { body: options.rawBody, type: JSON_TYPE, inQuery: true }
  // A DELETE puts its parameters in the address, but with `useBody` it sends them as JSON.
  const isBody = options.useBody || method === 'POST' || method === 'PUT' || method === 'PATCH'
  return isBody ? { body: JSON.stringify(parameters), type: JSON_TYPE, inQuery: false } : { inQuery: true }
}

function writeForm(parameters: Parameters, file: { content: Blob; name: string }): FormData {
  const form = new FormData()
  // `String` would turn missing values into the words "null" and "undefined". 0, `false` and empty
  // text are sent.
  for (const [name, value] of Object.entries(parameters))
    if (value !== null && value !== undefined) form.append(name, String(value))
  form.append('file', file.content, file.name)
  return form
}
