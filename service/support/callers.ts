/** Who asks the support service. The signature shows that it is a client; who the user is, only their token says. */
import { createHmac } from 'node:crypto'
import { LOCAL_SUPPORT_KEY, SUPPORT_APP_ID } from '@common/service/support'
import { languageOf } from '@common/texts/define'
import { readSession, type Session } from '../accounts/sessions'
import { RawAnswer } from '../http/answers'
import { jsonResponse } from '../http/exchange'
import type { AccountCall, Call, Handler } from '../http/routes'

export const httpRefusal = (status: number, message: string): RawAnswer =>
  new RawAnswer(jsonResponse({ code: status, message, data: null }, status))

function isSigned({ request: { headers, body } }: Call): boolean {
  const digest = createHmac('sha256', LOCAL_SUPPORT_KEY).update(Buffer.from(body).toString('base64'))
  return (
    headers.appid === String(SUPPORT_APP_ID) && headers.authorization === `Bearer ${digest.digest('hex')}`
  )
}

/** For what anybody may ask. A user who is known is answered in their language. */
export const forClient =
  (handler: Handler<Call & { session?: Session }>): Handler<Call> =>
  (call) => {
    if (!isSigned(call)) return httpRefusal(401, 'Wrong signature')
    const { backend, request } = call
    const found = readSession(backend, { ...request, headers: { authorization: request.headers.token } }, '')
    if (found.kind !== 'open') return handler(call)
    const { session } = found
    return handler({ ...call, session, language: languageOf(session.language) ?? call.language })
  }

export const forUser = (handler: Handler<AccountCall>): Handler<Call> =>
  forClient(({ session, ...call }) =>
    session ? handler({ ...call, session }) : httpRefusal(401, 'Not signed in'),
  )
