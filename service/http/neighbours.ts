import { PROOF_PATH, proofOf } from '../storage/dataFolder'
import { jsonResponse, type ServiceRequest, type ServiceResponse } from './exchange'

/** Where a page server tells the origin of its pages. */
const PAGES_PATH = '/_pages'

const LOOPBACK_ORIGIN = /^http:\/\/(127\.0\.0\.1|localhost)(:\d+)?$/

/**
 * Answers the other programs of this machine that belong to the client: a second start of the service, and the
 * server that shows the pages in a browser. No web page gets here, as pages can't send without their origin.
 */
export function answerNeighbour(
  { method, url, body }: ServiceRequest,
  key: string,
  allowPages: (origin: string) => void,
): ServiceResponse | null {
  const [path, query] = url.split('?', 2)
  if (method === 'GET' && path === PROOF_PATH) {
    const challenge = new URLSearchParams(query).get('challenge') ?? ''
    return { status: 200, headers: { 'content-type': 'text/plain' }, body: proofOf(key, challenge) }
  }
  if (method === 'POST' && path === PAGES_PATH) {
    const origin = Buffer.from(body).toString()
    if (!LOOPBACK_ORIGIN.test(origin)) return jsonResponse({ error: 'Not an origin of this machine' }, 400)
    allowPages(origin)
    return jsonResponse({})
  }
  return null
}
