import { fillText } from '@common/texts/define'
import serviceTexts from '@common/texts/service'
import type { Backend } from '../backend'
import type { Call } from '../http/routes'
import { randomCharacters } from '../random'
import { readDocument, writeDocument } from '../storage/documents'
import { dropTicket, putTicket, readTicket } from '../storage/tickets'
import { cleanEmail } from './accounts'

/** A code that proves who reads the mails of an address. */
interface MailCode {
  code: string
  triesLeft: number
}

/** What the code is for. One for a new account doesn't reset a password. */
export type CodePurpose = (typeof PURPOSES)[number]
const PURPOSES = ['register', 'reset', 'new-device', 'new-email'] as const

const DIGITS = 6
const TRIES = 5
const VALID_SECONDS = 10 * 60

const keyOf = (purpose: CodePurpose, email: string) => `${purpose} ${cleanEmail(email)}`

/** Sends a new code. Answers what to tell the user: where a mail that leaves no machine can be read. */
export function sendCode({ backend, language }: Call, purpose: CodePurpose, email: string): string {
  const { mail } = serviceTexts.texts
  const code = randomCharacters(backend, DIGITS, '0123456789')
  putTicket(
    backend,
    'mail-code',
    keyOf(purpose, email),
    { code, triesLeft: TRIES } satisfies MailCode,
    VALID_SECONDS,
  )
  const text = fillText(mail.text[language], { code, minutes: VALID_SECONDS / 60 })
  backend.outbox.send({ to: email.trim(), subject: mail.subject[language], text })
  return fillText(mail.sent[language], { place: backend.outbox.place })
}

/** A code is good until it is used up: `useCode` forgets it once the work it allows is done. */
export function isRightCode(backend: Backend, purpose: CodePurpose, email: string, given: string): boolean {
  const key = keyOf(purpose, email)
  const ticket = readTicket<MailCode>(backend, 'mail-code', key)
  if (!ticket) return false
  if (ticket.code === given.trim()) return true
  // Six digits are soon found by whoever may try for ever.
  if (ticket.triesLeft <= 1) dropTicket(backend, 'mail-code', key)
  else putTicket(backend, 'mail-code', key, { ...ticket, triesLeft: ticket.triesLeft - 1 }, VALID_SECONDS)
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
