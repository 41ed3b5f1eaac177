import serviceTexts from '@common/texts/service'
import { refuse } from '../http/answers'
import type { Call, Endpoints } from '../http/routes'
import { findAccount } from './accounts'
import { checkCaptcha } from './captcha'
import { bindingKeyOf, bindPending, checkBinding } from './identities'
import { challengeNewDevice } from './newDevice'
import { isPassword } from './passwords'
import { deviceOf, openSession } from './sessions'

const { signIn: texts } = serviceTexts.texts

async function signIn(call: Call) {
  const { backend, fields, language, request } = call
  const wrongCaptcha = checkCaptcha(call)
  if (wrongCaptcha) return wrongCaptcha
  const account = findAccount(backend, fields.text('email'))
  if (!account || !(await isPassword(fields.text('password'), account.password)))
    return refuse(texts.wrongPassword[language])
  const refusal =
    checkBinding(call) ??
    challengeNewDevice(call, account) ??
    bindPending(call, bindingKeyOf(call), account.id)
  if (refusal) return refusal
  return { auth: openSession(backend, account.id, deviceOf(request)) }
}

export const signInEndpoints: Endpoints = {
  visitor: {
    'POST /api/v2/user/web/login_by_email': signIn,
    'POST /api/v2/user/login_by_email': signIn,
  },
}
