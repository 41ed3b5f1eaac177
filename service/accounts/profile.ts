import { wallClock } from '@common/dates'
import type { User } from '@common/service/answer'
import { refuse } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { accountOf } from './accounts'
import { isPassword } from './passwords'
import { bearerOf } from './sessions'

/** The signed-in user as clients know them. */
export function userRecord({ backend, session, request }: AccountCall): User {
  const account = accountOf(backend, session.account)
  return {
    id: account.id,
    user_id: account.id,
    name: account.name,
    email: account.email,
    slug: account.slug,
    language: account.language,
    created_at: wallClock(account.created_at, session.utc_offset),
    register_source: 'web',
    access_token: bearerOf(request),
    internal: false,
    access: ['memo_insight'],
    zivo: true,
  }
}

export const profileEndpoints: Endpoints = {
  account: {
    'GET /api/v1/user/me': userRecord,

    'POST /api/v1/user/check_password': async ({ backend, fields, session }) => {
      const { password } = accountOf(backend, session.account)
      // Clients know this text and show their own in its place, so it has no other language.
      return (await isPassword(fields.text('password'), password)) ? null : refuse('密码不对，请确认')
    },
  },
}
