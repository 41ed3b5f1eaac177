import { createHmac } from 'node:crypto'
import { ServiceCode } from '@common/service/answer'
import serviceTexts from '@common/texts/service'
import { refuse } from '../http/answers'
import type { Endpoints } from '../http/routes'
import { tokenDigest } from './digest'
import { bearerOf, deviceOf, openSession, renewSession } from './sessions'

const { signIn: ended } = serviceTexts.texts.request

export const tokenEndpoints: Endpoints = {
  visitor: {
    'POST /api/v2/auth/refresh': ({ backend, fields, language }) => {
      const auth = renewSession(backend, fields.text('refresh_token'))
      return auth ? { auth } : refuse(ended[language], ServiceCode.tokenRejected)
    },

    /** Trades a token of the older form for a session. Asked again with the same id, it is the same session. */
    'POST /api/v2/auth/exchange': ({ backend, fields, language, request }) => {
      const legacy = bearerOf(request)
      const owner = backend.database.get<{ account: number }>(
        'SELECT account FROM legacy_tokens WHERE digest = ?',
        tokenDigest(legacy),
      )
      const id = fields.text('exchange_request_id')
      if (!owner || !id) return refuse(ended[language], ServiceCode.tokenRejected)
      const refreshToken = createHmac('sha256', backend.ownSecret)
        .update(`${id} ${legacy}`)
        .digest('base64url')
      const auth =
        renewSession(backend, refreshToken) ??
        openSession(backend, owner.account, deviceOf(request), refreshToken)
      return { auth }
    },

    'POST /api/v2/auth/logout': ({ backend, fields }) => {
      backend.database.run(
        'DELETE FROM sessions WHERE refresh_digest = ?',
        tokenDigest(fields.text('refresh_token')),
      )
      return null
    },
  },
}
