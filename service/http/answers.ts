import { ServiceCode } from '@common/service/answer'
import type { ServiceResponse } from './exchange'

/** An answer in the service's envelope. Endpoints that only have data return it bare. */
export class Envelope {
  constructor(
    readonly code: number,
    readonly message: string,
    readonly data: unknown = null,
  ) {}
}

/** Data that already is JSON text. */
export class JsonText {
  constructor(readonly text: Uint8Array | string) {}
}

/** An answer without envelope: a file, a stream, the object store's own answers. */
export class RawAnswer {
  constructor(readonly response: ServiceResponse) {}
}

/** The service understood and says no. */
export function refuse(message: string, code: number = ServiceCode.refused, data: unknown = null): Envelope {
  return new Envelope(code, message, data)
}

/** Done, with a message that the user reads. */
export function confirm(message: string, data: unknown = null): Envelope {
  return new Envelope(ServiceCode.ok, message, data)
}

const JSON_HEADERS = { 'content-type': 'application/json; charset=utf-8', 'cache-control': 'no-store' }
const DATA_FIRST = Buffer.from('{"code":0,"message":"","data":')
const DATA_LAST = Buffer.from('}')

export function toResponse(answer: unknown): ServiceResponse {
  if (answer instanceof RawAnswer) return answer.response
  if (answer instanceof JsonText) {
    const text = typeof answer.text === 'string' ? Buffer.from(answer.text) : answer.text
    return { status: 200, headers: JSON_HEADERS, body: Buffer.concat([DATA_FIRST, text, DATA_LAST]) }
  }
  const { code, message, data } =
    answer instanceof Envelope ? answer : new Envelope(ServiceCode.ok, '', answer ?? null)
  return { status: 200, headers: JSON_HEADERS, body: JSON.stringify({ code, message, data }) }
}
