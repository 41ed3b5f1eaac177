/*
 * Leads each request to its endpoint, after as many checks as the endpoint's access asks for. Bare
 * endpoints are called at once and check for themselves, those for visitors need signed
 * parameters, and those for accounts a valid session as well. The same routes also serve to decide
 * how large a body a request may bring.
 */
import { ServiceCode } from '@common/service/answer'
import { signParameters } from '@common/service/signature'
import { languageOf } from '@common/texts/define'
import serviceTexts from '@common/texts/service'
import { isKnownDevice, readSession } from '../accounts/sessions'
import type { Backend } from '../backend'
import { refuse, toResponse } from './answers'
import {
  jsonResponse,
  LARGEST_UPLOAD,
  type ServiceRequest,
  type ServiceResponse,
  SMALL_BODY,
} from './exchange'
import { Fields } from './fields'
import { languageOfRequest } from './language'
import { readFormParameters, readParameters } from './parameters'
import { createRouter, type Call, type Endpoints } from './routes'

const { request: texts } = serviceTexts.texts

/** Room for a picture in a chat, or a batch of long memos. */
const LARGEST_BODY = 24 * 1024 * 1024

/** Makes the function that answers every request to an endpoint, and the one that says how much it may bring. */
export function createHandler(backend: Backend, subjects: readonly Endpoints[], signingSecret: string) {
  const route = createRouter(subjects)

  /** Reading a large body takes long, and nobody else is answered meanwhile: only those who are known may send one. */
  function roomFor(request: ServiceRequest): number {
    const found = route(request.method, request.url.split('?')[0]!)
    // Where an endpoint has a check of its own, that alone decides: "POST /upload" gets 510 MB
    // with a fitting signature and 256 KB without.
    if (found?.mayUpload)
      return found.mayUpload({ backend, path: found.path, request }) ? LARGEST_UPLOAD : SMALL_BODY
    // An unknown address gets the small room, too.
    return found?.access === 'account' && isKnownDevice({ backend, request }) ? LARGEST_BODY : SMALL_BODY
  }

  async function handle(request: ServiceRequest): Promise<ServiceResponse> {
    // Anything after a second question mark is dropped: "/a?b=1?c" gives "/a" and "b=1".
    const [address = '', query = ''] = request.url.split('?', 2)
    const found = route(request.method, address)
    if (!found) return jsonResponse({ code: ServiceCode.refused, message: 'Not found', data: null }, 404)

    // Bare endpoints read a form themselves, as receiveUpload does. For the others, a body that is
    // no form is read as ordinary parameters.
    const parameters =
      (found.access !== 'bare' && (await readFormParameters(request))) || readParameters(request, query)
    if (!parameters) return jsonResponse({ code: ServiceCode.refused, message: 'Not JSON', data: null }, 400)
    const fields = new Fields(parameters.all)
    const language = languageOfRequest(fields, request)
    const call: Call = { backend, fields, path: found.path, request, language }
    if (found.access === 'bare') return toResponse(await found.handler(call as never))

    // A signature can't cover itself, so it is taken out before the rest is signed again and
    // compared.
    const { sign, ...signed } = parameters.signed
    if (sign !== signParameters(signed, signingSecret)) return toResponse(refuse(texts.unsigned[language]))
    if (found.access === 'visitor') return toResponse(await found.handler(call as never))

    // From here on refusals differ by their code, so that the client can tell an expired token
    // from an unknown one. Their HTTP status is 200, as for every enveloped answer.
    const session = readSession(backend, request, fields.text('tz'))
    if (session.kind === 'unknown')
      return toResponse(refuse(texts.signIn[language], ServiceCode.tokenRejected))
    if (session.kind === 'expired')
      return toResponse(refuse(texts.signIn[language], ServiceCode.tokenExpired))
    // The language of the session goes before that of the request, which served for the refusals
    // above.
    const own = languageOf(session.session.language)
    return toResponse(await found.handler({ ...call, session: session.session, language: own ?? language }))
  }
  return { handle, roomFor }
}
