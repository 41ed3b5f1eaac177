import { fillText } from '@common/texts/define'
import serviceTexts from '@common/texts/service'
import type { Backend } from '../backend'
import { confirm, type Envelope, refuse } from '../http/answers'
import type { Call } from '../http/routes'
import { randomCharacters } from '../random'
import { readDocument, writeDocument } from '../storage/documents'
import { dropTicket, putTicket, readTicket } from '../storage/tickets'
import { cleanEmail } from './accounts'

/** A code that proves who reads the mails of an address. */
interface MailCode {
  code: string
  /** At 0 nothing helps until the ticket ends. */
  triesLeft: number
  sentAt: number
}

/** What the code is for. One for a new account doesn't reset a password. */
export type CodePurpose = (typeof PURPOSES)[number]
const PURPOSES = ['register', 'reset', 'new-device', 'new-email'] as const

const DIGITS = 6
const TRIES = 5
const VALID_SECONDS = 10 * 60
const RESEND_SECONDS = 60

const keyOf = (purpose: CodePurpose, email: string) => `${purpose} ${cleanEmail(email)}`

/**
 * Sends a code, and tells the user where a mail that leaves no machine can be read. Who asks again at once is sent no
 * other. A new code brings no new tries: six digits are soon found by whoever may try for ever.
 */
export function sendCode(call: Call, purpose: CodePurpose, email: string): Envelope {
  const { backend, language } = call
  const { mail } = serviceTexts.texts
  const key = keyOf(purpose, email)
  const known = readTicket<MailCode>(backend, 'mail-code', key)
  if (known?.triesLeft === 0) return refuse(mail.tooManyTries[language])
  const left = known ? known.sentAt + RESEND_SECONDS - backend.now() : 0
  if (left <= 0) {
    const code = randomCharacters(backend, DIGITS, '0123456789')
    const sent: MailCode = { code, triesLeft: known?.triesLeft ?? TRIES, sentAt: backend.now() }
    putTicket(backend, 'mail-code', key, sent, VALID_SECONDS)
    const text = fillText(mail.text[language], { code, minutes: VALID_SECONDS / 60 })
    backend.outbox.send({ to: email.trim(), subject: mail.subject[language], text })
  }
  const place = fillText(mail.sent[language], { place: backend.outbox.place })
  return confirm(place, { retry_after: left > 0 ? left : RESEND_SECONDS })
}

/** A code is good until it is used up: `useCode` forgets it once the work it allows is done. */
export function isRightCode(backend: Backend, purpose: CodePurpose, email: string, given: string): boolean {
  const key = keyOf(purpose, email)
  const ticket = readTicket<MailCode>(backend, 'mail-code', key)
  if (!ticket || ticket.triesLeft === 0) return false
  if (ticket.code === given.trim()) return true
  putTicket(backend, 'mail-code', key, { ...ticket, triesLeft: ticket.triesLeft - 1 }, VALID_SECONDS)
  return false
}

export const useCode = (backend: Backend, purpose: CodePurpose, email: string): void =>
  dropTicket(backend, 'mail-code', keyOf(purpose, email))

/** Erases the codes and the mails that went to an address. */
export function forgetAddress(backend: Backend, email: string): void {
  for (const purpose of PURPOSES) useCode(backend, purpose, email)
  backend.outbox.forget(email)
}

const WISHED_ADDRESSES = 'wished-addresses'

/** The addresses to which an account has asked to move. It may never have, and their mails still go with it. */
export const wishedAddresses = (backend: Backend, account: number): string[] =>
  readDocument<string[]>(backend, account, WISHED_ADDRESSES)?.value ?? []

export const noteWishedAddress = (backend: Backend, account: number, email: string): void =>
  writeDocument(backend, account, WISHED_ADDRESSES, [
    ...new Set([...wishedAddresses(backend, account), cleanEmail(email)]),
  ])
