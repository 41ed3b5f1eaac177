/** Which programs a user has let in. This service speaks no MCP, so a grant opens nothing here. */
import { wallClock } from '@common/dates'
import { openableScheme } from '@common/outsideLinks'
import serviceTexts from '@common/texts/connectionsService'
import { readSession } from '../accounts/sessions'
import { RawAnswer, refuse } from '../http/answers'
import type { AccountCall, Call, Endpoints } from '../http/routes'
import { randomText } from '../random'
import { findProgram } from './programs'

const { texts } = serviceTexts

/** The digest of a verifier of at least 32 bytes. */
const CHALLENGE = /^[\w-]{43,128}$/

const sentence = (status: number, body: string, headers = {}) =>
  new RawAnswer({
    status,
    headers: { 'content-type': 'text/plain; charset=utf-8', 'cache-control': 'no-store', ...headers },
    body,
  })

/**
 * No redirect: a page may send its form to the service alone, and Chromium holds a redirect to that rule too.
 * The body is not empty, since Chromium replaces an empty refusal by an error page of its own, and stays there.
 */
const leadTo = (status: number, address: string) =>
  sentence(status, '…', { refresh: `0;url=${address}`, 'access-control-expose-headers': 'refresh' })

function authorize({ backend, request, language }: Call): RawAnswer {
  const form = new URLSearchParams(Buffer.from(request.body).toString())
  const field = (name: string) => form.get(name) ?? ''
  const program = findProgram(backend, field('client_id'))
  const target = field('redirect_uri')
  if (!program?.redirect_uris.includes(target) || !openableScheme(target))
    return sentence(400, texts.unknownProgram[language])
  const isSound = field('code_challenge_method') === 'S256' && CHALLENGE.test(field('code_challenge'))
  if (!isSound || !['', 'code'].includes(field('response_type')))
    return sentence(400, texts.badRequest[language])

  const lookup = readSession(backend, { ...request, headers: { authorization: field('token') } }, '')
  if (lookup.kind !== 'open') {
    const { origin } = request.headers
    form.delete('token')
    form.set('error', 'invalid_token')
    // Only the client's own pages are admitted with an origin.
    return origin
      ? leadTo(401, `${origin}/#/integration/grant?${form}`)
      : sentence(401, texts.badRequest[language])
  }
  backend.database.run(
    `INSERT INTO oauth_grants VALUES (?1, ?2, ?3, ?3)
     ON CONFLICT (account, client_id) DO UPDATE SET last_authorized_at = ?3`,
    [lookup.session.account, program.client_id, backend.now()],
  )
  const back = new URL(target)
  back.searchParams.set('code', randomText(backend, 24))
  if (field('state')) back.searchParams.set('state', field('state'))
  return leadTo(200, back.href)
}

function listGrants({ backend, session, language }: AccountCall) {
  const grants = backend.database.all<{
    client_id: string
    authorized_at: number
    last_authorized_at: number
  }>('SELECT * FROM oauth_grants WHERE account = ? ORDER BY authorized_at', session.account)
  const clients = grants.map(({ client_id, authorized_at, last_authorized_at }) => ({
    ...findProgram(backend, client_id),
    client_id,
    authorized_at: wallClock(authorized_at, session.utc_offset),
    last_authorized_at: wallClock(last_authorized_at, session.utc_offset),
  }))
  return { clients, notice: texts.noMcp[language] }
}

const noServer = ({ language }: Call) => sentence(501, texts.noMcp[language])

export const grantEndpoints: Endpoints = {
  bare: { 'POST /oauth/authorize': authorize, 'GET /mcp': noServer, 'POST /mcp': noServer },
  account: {
    'GET /api/v1/oauth/clients': listGrants,
    'GET /api/v1/oauth/clients/:id': ({ backend, path, language }) => {
      const program = findProgram(backend, path.id!)
      return program ? { client_name: program.client_name } : refuse(texts.unknownProgram[language])
    },
    'DELETE /api/v1/oauth/clients/:id': ({ backend, path, session, language }) => {
      const { changes } = backend.database.run(
        'DELETE FROM oauth_grants WHERE account = ? AND client_id = ?',
        [session.account, path.id!],
      )
      return changes ? null : refuse(texts.notFound[language])
    },
  },
}
