/*
 * Hands out a picture of four signs with a random key, keeps the right answer as a ticket for five
 * minutes, and later checks what the visitor typed against it. The client returns the key along
 * with the signs, which is how the check finds the ticket.
 */
import { ServiceCode } from '@common/service/answer'
import serviceTexts from '@common/texts/service'
import type { Backend } from '../backend'
import { refuse, type Envelope } from '../http/answers'
import type { Call, Endpoints } from '../http/routes'
import { randomCharacters, randomText } from '../random'
import { putTicket, readTicket, takeTicket } from '../storage/tickets'
import { CAPTCHA_SIGNS, drawCaptcha } from './captchaImage'

const SIGNS = 4
const VALID_SECONDS = 5 * 60

export const captchaEndpoints: Endpoints = {
  visitor: {
    'GET /api/v1/app/captcha': ({ backend }) => {
      const code = randomCharacters(backend, SIGNS, CAPTCHA_SIGNS)
      const key = randomText(backend, 12)
      putTicket(backend, 'captcha', key, code, VALID_SECONDS)
      // One byte over 256 gives 0 up to 255/256, never 1, so an index made from it stays inside
      // its list.
      return { code_key: key, image: drawCaptcha(code, () => backend.randomBytes(1)[0]! / 256) }
    },
  },
}

/** Answers the refusal for a request without a right captcha. Each picture counts once, right or wrong. */
export function checkCaptcha({ backend, fields, language }: Call): Envelope | null {
  const code = takeTicket<string>(backend, 'captcha', fields.text('captcha_code_key'))
  // Without a ticket the request is refused, whatever was typed. Small letters count as right,
  // since the signs are capitals and digits.
  if (code && code === fields.text('captcha_code').trim().toUpperCase()) return null
  return refuse(serviceTexts.texts.signIn.wrongCaptcha[language], ServiceCode.captchaRejected)
}

/** For tests, which can't read the picture. */
export function captchaAnswer(backend: Backend, key: string): string | null {
  return readTicket<string>(backend, 'captcha', key)
}
