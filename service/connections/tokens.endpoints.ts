/** Personal tokens, for programs that can't send their user to a browser. Each is told once, and kept as a digest. */
import { LONGEST_TOKEN_NAME } from '@common/service/connections'
import { wallClock } from '@common/dates'
import serviceTexts from '@common/texts/connectionsService'
import { tokenDigest } from '../accounts/digest'
import { refuse } from '../http/answers'
import type { Endpoints } from '../http/routes'
import { randomText } from '../random'

const { texts } = serviceTexts

/** "kovra_" and four characters. */
const SHOWN_LENGTH = 10

/**
 * All three take the account from the session and put it in their SQL, so users see and delete
 * only their own tokens. Deleting removes the row, which is why a listed token is told as not
 * revoked.
 */
export const staticTokenEndpoints: Endpoints = {
  account: {
    'GET /api/v1/oauth/static-tokens': ({ backend, session }) => ({
      items: backend.database
        .all<{ created_at: number }>(
          'SELECT id, name, prefix AS token_prefix, created_at FROM static_tokens WHERE account = ? ORDER BY id DESC',
          session.account,
        )
        .map((token) => ({
          ...token,
          created_at: wallClock(token.created_at, session.utc_offset),
          last_used_at: '',
          revoked: false,
        })),
    }),

    'POST /api/v1/oauth/static-tokens': ({ backend, fields, session, language }) => {
      // Trimmed before the checks, so a name of blanks is refused, and blanks around a name don't
      // count towards its length.
      const name = fields.text('name').trim()
      if (!name || name.length > LONGEST_TOKEN_NAME) return refuse(texts.badName[language])
      const token = `kovra_${randomText(backend, 32)}`
      backend.database.run(
        'INSERT INTO static_tokens (account, name, prefix, digest, created_at) VALUES (?, ?, ?, ?, ?)',
        [session.account, name, token.slice(0, SHOWN_LENGTH), tokenDigest(token), backend.now()],
      )
      // The one moment at which the whole token can be told: the row has only its digest and a
      // beginning such as `kovra_Ab3x`, by which the list shows it.
      return { token }
    },

    'DELETE /api/v1/oauth/static-tokens/:id': ({ backend, path, session, language }) => {
      // The id of another user's token changes no row, and so gets the same refusal as an id that
      // doesn't exist.
      const { changes } = backend.database.run('DELETE FROM static_tokens WHERE account = ? AND id = ?', [
        session.account,
        path.id!,
      ])
      return changes ? null : refuse(texts.notFound[language])
    },
  },
}
