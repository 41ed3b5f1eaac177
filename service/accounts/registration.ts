/*
 * Creates accounts for visitors, who prove their address with a mailed code or with a waiting
 * identity whose company has checked it. `register` first looks for an earlier run of the same
 * request, then makes its checks, and only then creates the account, uses up the code, binds the
 * identity and opens a session.
 */
import serviceTexts from '@common/texts/service'
import { refuse } from '../http/answers'
import type { Call, Endpoints } from '../http/routes'
import { putTicket, readTicket } from '../storage/tickets'
import { cleanEmail, createAccount, findAccount, isAddress } from './accounts'
import { checkCaptcha } from './captcha'
import { bindingKeyOf, bindPending, checkBinding, pendingIdentity } from './identities'
import { isRightCode, sendCode, useCode } from './mailCodes'
import { isLongEnough, isPassword } from './passwords'
import { deviceOf, openSession } from './sessions'

const { account: texts } = serviceTexts.texts

/** How long a client may repeat a registration whose answer it missed. */
const REPEAT_SECONDS = 10 * 60

async function register(call: Call) {
  const { backend, fields, language, request } = call
  const email = cleanEmail(fields.text('email'))
  const password = fields.text('password').trim()
  const binding = bindingKeyOf(call)
  const requestId = fields.text('registration_request_id')
  // The token's digest is part of the key, so a request id sent with another token, or with none,
  // doesn't find a registration that had one.
  const repeatKey = `${requestId} ${binding}`

  // Looked up before the checks, because a repeat would fail them: the first run took the address
  // and used up the code.
  const made = requestId ? readTicket<number>(backend, 'registration', repeatKey) : null
  const known = findAccount(backend, email)
  // Without a password, the binding token in the key has shown who repeats it.
  if (known && known.id === made && (!known.password || (await isPassword(password, known.password))))
    return { auth: openSession(backend, known.id, deviceOf(request)) }

  // Has to come before the account is made, or a client whose token has ended would get an account
  // without the identity it named.
  const bindingEnded = checkBinding(call)
  if (bindingEnded) return bindingEnded
  // Apple has checked the address, and signs its owner in: such an account needs neither code nor password.
  const isVouchedFor = !password && cleanEmail(pendingIdentity(backend, binding)?.email ?? '') === email
  if (!isAddress(email)) return refuse(texts.noAddress[language])
  if (!isVouchedFor && !isLongEnough(password)) return refuse(texts.shortPassword[language])
  if (known) return refuse(texts.taken[language])
  // The last check, since a wrong code costs a try: a short password or a taken address leaves the
  // tries as they were.
  if (!isVouchedFor && !isRightCode(backend, 'register', email, fields.text('verify_code')))
    return refuse(texts.wrongCode[language])

  const name = fields.text('name').trim() || email
  const id = await createAccount(backend, {
    email,
    password,
    name,
    language: fields.text('language') || language,
  })
  // Another request may take the address while `createAccount` is awaited, so the look at `known`
  // above is not enough.
  if (id === null) return refuse(texts.taken[language])
  useCode(backend, 'register', email)
  if (requestId) putTicket(backend, 'registration', repeatKey, id, REPEAT_SECONDS, id)
  bindPending(call, binding, id)
  return { auth: openSession(backend, id, deviceOf(request)) }
}

export const registrationEndpoints: Endpoints = {
  visitor: {
    'POST /api/v1/user/send_verify_code': (call) => {
      const { backend, fields, language } = call
      // Comes first, so that a refused captcha neither sends a mail nor tells whether the address
      // has an account.
      const wrongCaptcha = checkCaptcha(call)
      if (wrongCaptcha) return wrongCaptcha
      const email = fields.text('email')
      if (!isAddress(cleanEmail(email))) return refuse(texts.noAddress[language])
      if (findAccount(backend, email)) return refuse(texts.taken[language])
      return sendCode(call, 'register', email)
    },
    'POST /api/v2/user/register': register,
  },
}
