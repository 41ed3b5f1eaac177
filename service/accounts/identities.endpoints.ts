import identityTexts from '@common/texts/identities'
import { Envelope, RawAnswer, refuse } from '../http/answers'
import type { Call, Endpoints } from '../http/routes'
import { isPlayed } from '../simulation/outside'
import { readTicket } from '../storage/tickets'
import { type Identity, signInByCode } from './identities'

const signInAt = (call: Call, party: 'apple' | 'huawei', code: string) =>
  isPlayed(call.backend, party)
    ? signInByCode(call, party, code)
    : refuse(identityTexts.texts.unavailable[party][call.language])

/**
 * Apple sends its answer here as a form. The client's window reads ours from the page, with the `state` and the
 * token's `nonce`: only the client knows whether they are those that it asked with.
 */
function appleAnswerPage(call: Call) {
  const form = new URLSearchParams(Buffer.from(call.request.body).toString())
  const token = form.get('id_token') ?? ''
  const asked = {
    state: form.get('state') ?? '',
    nonce: readTicket<Identity>(call.backend, 'apple-code', token)?.nonce ?? '',
  }
  const answer = signInAt(call, 'apple', token)
  const envelope = answer instanceof Envelope ? answer : new Envelope(0, '', answer)
  const json = JSON.stringify({ ...envelope, ...asked })
    .replaceAll('<', '\\u003c')
    .replaceAll('&', '\\u0026')
  return new RawAnswer({
    status: 200,
    headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' },
    body: `<!doctype html><title>kovra</title><pre>${json}</pre>`,
  })
}

export const identityEndpoints: Endpoints = {
  visitor: {
    'POST /api/v2/huawei_account/login_by_code': (call) => signInAt(call, 'huawei', call.fields.text('code')),
  },
  bare: { 'POST /apple_account/login_by_identity_token_web': appleAnswerPage },
}
