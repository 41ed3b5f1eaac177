/*
 * Lets a visitor set a new password with a mailed code. The first request passes the captcha and
 * has `sendCode` mail a code for the purpose 'reset'; the second brings that code back with the
 * new password. They share only the stored code, so both must name the same address.
 */
import serviceTexts from '@common/texts/service'
import { refuse } from '../http/answers'
import type { Call, Endpoints } from '../http/routes'
import { findAccount } from './accounts'
import { checkCaptcha } from './captcha'
import { isRightCode, sendCode, useCode } from './mailCodes'
import { changePassword, isLongEnough } from './passwords'

const { account: texts } = serviceTexts.texts

async function resetPassword({ backend, fields, language }: Call) {
  const email = fields.text('email')
  // Signing in trims what the user types, so a blank at an end could never be typed again.
  const password = fields.text('password').trim()
  const account = findAccount(backend, email)
  // Comes before the look at the code, so that a short password costs none of its tries.
  if (!isLongEnough(password)) return refuse(texts.shortPassword[language])
  if (!account || !isRightCode(backend, 'reset', email, fields.text('verify_code')))
    return refuse(texts.wrongCode[language])
  await changePassword(backend, account.id, password)
  // Comes after the change, so that a failed one leaves the code good for another attempt.
  useCode(backend, 'reset', email)
  return null
}

export const passwordResetEndpoints: Endpoints = {
  visitor: {
    // The digits belong to the path.
    'POST /api/v1/password/send_verify_code1234': (call) => {
      const wrongCaptcha = checkCaptcha(call)
      if (wrongCaptcha) return wrongCaptcha
      const email = call.fields.text('email')
      if (!findAccount(call.backend, email)) return refuse(texts.unknown[call.language])
      return sendCode(call, 'reset', email)
    },
    'POST /api/v1/password/reset': resetPassword,
  },
}
