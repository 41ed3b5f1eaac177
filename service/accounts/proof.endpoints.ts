import { createHmac } from 'node:crypto'
import { digestOfToken, proofAnswer, proofQuestion, TOKEN_PROOF_PATH } from '@common/service/tokenProof'
import type { Backend } from '../backend'
import { RawAnswer, refuse } from '../http/answers'
import type { Endpoints } from '../http/routes'
import type { Database } from '../storage/database'
import { ENDED_SESSION } from './endedSessions.schema'

/** Anybody may ask, and each digest is tried with it. */
const LONGEST_CHALLENGE = 64
const KNOWN_DIGESTS = `SELECT digest FROM access_tokens UNION ALL SELECT refresh_digest FROM sessions
  UNION ALL SELECT digest FROM legacy_tokens
  UNION ALL SELECT substr(name, length('${ENDED_SESSION}') + 1) FROM service_values WHERE name GLOB '${ENDED_SESSION}*'`

/**
 * The digests of access tokens that end while the service runs: their owners must trust it too, to hear from it that
 * they are signed out. Those of sessions are remembered for longer, as pages may ask much later.
 */
export function rememberEndedTokens(database: Database): ReadonlySet<string> {
  const ended = new Set<string>()
  database.define('token_ended', (digest) => {
    ended.add(digest)
    return ''
  })
  database.execute(
    `CREATE TEMP TRIGGER access_tokens_ended AFTER DELETE ON main.access_tokens BEGIN SELECT token_ended(OLD.digest); END`,
  )
  return ended
}

const passOf = ({ ownSecret }: Backend, name: string) =>
  `${name}.${createHmac('sha256', ownSecret).update(`pass ${name}`).digest('base64url')}`

const plainText = (body: string) =>
  new RawAnswer({ status: 200, headers: { 'content-type': 'text/plain' }, body })

export const proofEndpoints: Endpoints = {
  bare: {
    /** Shows the owner of a token or a pass that this is the service which gave it. Without a question, gives a pass. */
    [`GET ${TOKEN_PROOF_PATH}`]: ({ backend, fields }) => {
      const [challenge, question, pass] = [
        fields.text('challenge'),
        fields.text('question'),
        fields.text('pass'),
      ]
      if (!question)
        return plainText(passOf(backend, Buffer.from(backend.randomBytes(16)).toString('base64url')))
      if (challenge.length > LONGEST_CHALLENGE) return refuse('')
      const known = backend.database.all<{ digest: string }>(KNOWN_DIGESTS).map(({ digest }) => digest)
      if (pass) known.push(digestOfToken(passOf(backend, pass)))
      const digest = [...known, ...backend.endedTokens].find(
        (digest) => proofQuestion(digest, challenge) === question,
      )
      return plainText(digest ? proofAnswer(digest, challenge, backend.address) : '')
    },
  },
}
