import { ServiceCode } from '@common/service/answer'
import { signParameters } from '@common/service/signature'
import { languageOf } from '@common/texts/define'
import serviceTexts from '@common/texts/service'
import { readSession } from '../accounts/sessions'
import type { Backend } from '../backend'
import { refuse, toResponse } from './answers'
import { jsonResponse, type ServiceRequest, type ServiceResponse } from './exchange'
import { Fields } from './fields'
import { languageOfRequest } from './language'
import { readFormParameters, readParameters } from './parameters'
import { createRouter, type Call, type Endpoints } from './routes'

const { request: texts } = serviceTexts.texts

/** Makes the function that answers every request to an endpoint. */
export function createHandler(backend: Backend, subjects: readonly Endpoints[], signingSecret: string) {
  const route = createRouter(subjects)

  return async function handle(request: ServiceRequest): Promise<ServiceResponse> {
    const [address = '', query = ''] = request.url.split('?', 2)
    const found = route(request.method, address)
    if (!found) return jsonResponse({ code: ServiceCode.refused, message: 'Not found', data: null }, 404)

    const parameters =
      (found.access !== 'bare' && (await readFormParameters(request))) || readParameters(request, query)
    if (!parameters) return jsonResponse({ code: ServiceCode.refused, message: 'Not JSON', data: null }, 400)
    const fields = new Fields(parameters.all)
    const language = languageOfRequest(fields, request)
    const call: Call = { backend, fields, path: found.path, request, language }
    if (found.access === 'bare') return toResponse(await found.handler(call as never))

    const { sign, ...signed } = parameters.signed
    if (sign !== signParameters(signed, signingSecret)) return toResponse(refuse(texts.unsigned[language]))
    if (found.access === 'visitor') return toResponse(await found.handler(call as never))

    const session = readSession(backend, request, fields.text('tz'))
    if (session.kind === 'unknown')
      return toResponse(refuse(texts.signIn[language], ServiceCode.tokenRejected))
    if (session.kind === 'expired')
      return toResponse(refuse(texts.signIn[language], ServiceCode.tokenExpired))
    const own = languageOf(session.session.language)
    return toResponse(await found.handler({ ...call, session: session.session, language: own ?? language }))
  }
}
