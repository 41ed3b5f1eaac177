/**
 * Signing in as somebody whom another company vouches for. A known identity opens a session. An unknown one gets
 * a binding token, with which the next sign-in or registration makes it the account's. The token alone binds: the
 * ids that clients send beside it could be anybody's.
 */
import { ServiceCode } from '@common/service/answer'
import identityTexts from '@common/texts/identities'
import type { Backend } from '../backend'
import { refuse, type Envelope } from '../http/answers'
import type { Call } from '../http/routes'
import { randomText } from '../random'
import type { Party } from '../simulation/outside'
import { dropTicket, putTicket, readTicket, takeTicket } from '../storage/tickets'
import { tokenDigest } from './digest'
import { deviceOf, openSession } from './sessions'

export type PartyName = 'wechat' | 'apple' | 'huawei'

export interface Identity {
  party: PartyName
  subject: string
  /** An address that the company has checked. */
  email?: string
  /** What the client gave the company when it asked, and the company has signed along. */
  nonce?: string
}

const { texts } = identityTexts
const BINDING_SECONDS = 10 * 60
const CODE_SECONDS = 5 * 60
const IDENTITY_FIELDS = [
  'wechat_union_id',
  'wechat_oa_open_id',
  'apple_sub',
  'huawei_union_id',
  'huawei_open_id',
]

export const identityOf = ({ database }: Backend, account: number, party: PartyName): string | undefined =>
  database.get<{ subject: string }>('SELECT subject FROM identities WHERE account = ? AND party = ?', [
    account,
    party,
  ])?.subject

const ownerOf = ({ database }: Backend, { party, subject }: Identity): number | undefined =>
  database.get<{ account: number }>('SELECT account FROM identities WHERE party = ? AND subject = ?', [
    party,
    subject,
  ])?.account

/** False when the identity is another account's, or the account has another one of that company. */
export function bindIdentity(backend: Backend, account: number, identity: Identity): boolean {
  backend.database.run('INSERT OR IGNORE INTO identities VALUES (?, ?, ?)', [
    identity.party,
    identity.subject,
    account,
  ])
  return ownerOf(backend, identity) === account
}

export const unbindIdentity = ({ database }: Backend, account: number, party: PartyName): void =>
  void database.run('DELETE FROM identities WHERE account = ? AND party = ?', [account, party])

function fieldsOf({ party, subject, email }: Identity) {
  if (party === 'apple') return { sub: subject, email }
  if (party === 'huawei') return { huawei_union_id: subject, huawei_open_id: subject }
  return { union_id: subject, oa_open_id: subject }
}

export function signInAs({ backend, request }: Call, identity: Identity) {
  const account = ownerOf(backend, identity)
  if (account !== undefined) return { auth: openSession(backend, account, deviceOf(request)) }
  const token = randomText(backend, 24)
  putTicket(backend, 'binding', tokenDigest(token), identity, BINDING_SECONDS)
  return { binding_token: token, ...fieldsOf(identity) }
}

/** Names the binding of a request, and may be stored. Empty when the request brings no token. */
export const bindingKeyOf = ({ fields }: Call): string =>
  fields.text('binding_token') && tokenDigest(fields.text('binding_token'))

export const pendingIdentity = (backend: Backend, key: string): Identity | null =>
  readTicket<Identity>(backend, 'binding', key)

/** The refusal for a request that names an identity which it can't bind: going on would look like a success. */
export function checkBinding(call: Call): Envelope | null {
  const isNamed = IDENTITY_FIELDS.some((field) => call.fields.text(field))
  if (!isNamed || pendingIdentity(call.backend, bindingKeyOf(call))) return null
  return refuse(texts.bindingEnded[call.language])
}

/** Gives the account the identity that waits under the key, if one does. Answers the refusal when it can't. */
export function bindPending({ backend, language }: Call, key: string, account: number): Envelope | null {
  const identity = pendingIdentity(backend, key)
  if (!identity) return null
  if (!bindIdentity(backend, account, identity))
    return refuse(texts.taken[language], ServiceCode.identityTaken)
  dropTicket(backend, 'binding', key)
  return null
}

/** For tests: the person `identity` agrees at the company, which answers a code that counts once. */
export const authorisedAt =
  (party: PartyName): Party['states'][string] =>
  ({ backend, move }) => {
    const code = randomText(backend, 18)
    const identity = { party, subject: String(move.identity), email: move.address, nonce: move.nonce }
    putTicket(backend, `${party}-code`, code, identity, CODE_SECONDS)
    return { code }
  }

export function signInByCode(call: Call, party: PartyName, code: string) {
  const identity = takeTicket<Identity>(call.backend, `${party}-code`, code)
  return identity ? signInAs(call, identity) : refuse(texts.codeEnded[call.language])
}
