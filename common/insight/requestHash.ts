import { textDigest } from '../service/signature'

/** Covers a body that the signature doesn't. The path is as it was sent, without its query. */
export const requestHash = (method: string, path: string, body: string): string =>
  textDigest([method, path, body].join('\n'))
