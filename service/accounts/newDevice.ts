import { ServiceCode } from '@common/service/answer'
import serviceTexts from '@common/texts/service'
import { refuse, type Envelope } from '../http/answers'
import type { Call, Endpoints } from '../http/routes'
import { randomText } from '../random'
import { dropTicket, putTicket, readTicket, takeTicket } from '../storage/tickets'
import { accountOf, type Account } from './accounts'
import { bindingKeyOf, bindPending } from './identities'
import { isRightCode, sendCode, useCode } from './mailCodes'
import { deviceOf, openSession } from './sessions'

/**
 * Accounts that ask for it let a device in for the first time only with a code from a mail. The cloud service
 * does so for new places; on one machine there are none, so here it is an account's own wish.
 */

const CHALLENGE_SECONDS = 10 * 60

/** Answers the challenge for a device that the account does not know, or null for one that may sign in. */
export function challengeNewDevice(call: Call, account: Account): Envelope | null {
  const { backend, request } = call
  if (!account.verifies_new_devices) return null
  const known = backend.database.get('SELECT 1 FROM sessions WHERE account = ? AND device_id = ?', [
    account.id,
    deviceOf(request).id,
  ])
  if (known) return null
  const id = randomText(backend, 18)
  putTicket(backend, 'challenge', id, account.id, CHALLENGE_SECONDS, account.id)
  // An identity that came along is bound only once the device has passed.
  putTicket(backend, 'challenge-binding', id, bindingKeyOf(call), CHALLENGE_SECONDS, account.id)
  const data = {
    challenge_id: id,
    masked_destination: maskAddress(account.email),
    expires_in: CHALLENGE_SECONDS,
  }
  return refuse('', ServiceCode.securityCheck, data)
}

/** "ana@example.com" becomes "a***@example.com", "13812345678" becomes "138****5678". */
export const maskAddress = (address: string) =>
  address.includes('@')
    ? address.replace(/^(.).*@/, '$1***@')
    : address.replace(/^(\d{3})\d+(\d{4})$/, '$1****$2')

function challengedAccount({ backend, fields }: Call): Account | null {
  const id = readTicket<number>(backend, 'challenge', fields.text('challenge_id'))
  return id === null ? null : accountOf(backend, id)
}

const { newDevice: texts } = serviceTexts.texts
const ended = ({ language }: Call) => refuse(texts.ended[language], ServiceCode.challengeEnded)

export const newDeviceEndpoints: Endpoints = {
  visitor: {
    'POST /api/v2/auth/login_verify/send': (call) => {
      const account = challengedAccount(call)
      if (!account) return ended(call)
      return sendCode(call, 'new-device', account.email)
    },

    'POST /api/v2/auth/login_verify/confirm': (call) => {
      const { backend, fields, language, request } = call
      const account = challengedAccount(call)
      if (!account) return ended(call)
      if (!isRightCode(backend, 'new-device', account.email, fields.text('verify_code')))
        return refuse(serviceTexts.texts.account.wrongCode[language])
      useCode(backend, 'new-device', account.email)
      dropTicket(backend, 'challenge', fields.text('challenge_id'))
      const binding = takeTicket<string>(backend, 'challenge-binding', fields.text('challenge_id')) ?? ''
      return (
        bindPending(call, binding, account.id) ?? {
          auth: openSession(backend, account.id, deviceOf(request)),
        }
      )
    },
  },
}
