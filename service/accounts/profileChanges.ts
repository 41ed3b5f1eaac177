/*
 * Lets signed-in users change their name, language, password or address, and delete their account.
 * An account that has a password must give it before its address or password changes or it is
 * deleted; a new address also needs the code that was mailed to it. The helpers answer an envelope
 * for a refusal, and null or the accepted password otherwise, so a handler passes a refusal on and
 * goes ahead without one.
 */
import serviceTexts from '@common/texts/service'
import { confirm, refuse, type Envelope } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { accountOf, cleanEmail, findAccount, isAddress } from './accounts'
import { deleteAccount } from './deletion'
import { forgetAddress, isRightCode, noteWishedAddress, sendCode, useCode } from './mailCodes'
import { changePassword, isLongEnough, isPassword } from './passwords'
import { userRecord } from './profile'

const { account: texts } = serviceTexts.texts

const ownAccount = ({ backend, session }: AccountCall) => accountOf(backend, session.account)

/** Answers the refusal when the field does not hold the account's password. */
async function checkPassword(call: AccountCall, field: string): Promise<Envelope | null> {
  // Trimmed because new passwords are trimmed before they are stored. An account without a
  // password is refused whatever the field holds, as `isPassword` accepts only a stored scrypt
  // hash.
  const isRight = await isPassword(call.fields.text(field).trim(), ownAccount(call).password)
  return isRight ? null : refuse(texts.wrongPassword[call.language])
}

/** The new password of a form that asks for it twice, or the refusal. */
function newPassword({ fields, language }: AccountCall): string | Envelope {
  const password = fields.text('newPassword').trim()
  if (password !== fields.text('newPassword2').trim()) return refuse(texts.passwordsDiffer[language])
  return isLongEnough(password) ? password : refuse(texts.shortPassword[language])
}

/** Gives the account another address, or answers the refusal. */
function changeEmail({ backend, fields, language, session }: AccountCall): Envelope | null {
  const email = cleanEmail(fields.text('new_email'))
  // Nothing from here to the update waits, so no other request to this process can take the
  // address in between.
  if (findAccount(backend, email)) return refuse(texts.taken[language])
  if (!isRightCode(backend, 'new-email', email, fields.text('new_verify_code')))
    return refuse(texts.wrongCode[language])
  // Later nobody knows whose they were.
  forgetAddress(backend, accountOf(backend, session.account).email)
  // Has to follow the erasing above: after the update `accountOf` would answer the new address,
  // and the mails of the old one would stay.
  backend.database.run('UPDATE accounts SET email = ? WHERE id = ?', [email, session.account])
  useCode(backend, 'new-email', email)
  return null
}

export const profileChangeEndpoints: Endpoints = {
  account: {
    'POST /api/v1/user/update_profile': (call) => {
      const { backend, fields, language, session } = call
      const account = ownAccount(call)
      // An empty field keeps the stored value, so a client may send the name or the language
      // alone.
      backend.database.run('UPDATE accounts SET name = ?, language = ? WHERE id = ?', [
        fields.text('name').trim() || account.name,
        fields.text('language') || account.language,
        session.account,
      ])
      // `userRecord` reads the account again, so the answer carries the new values.
      return confirm(texts.saved[language], userRecord(call))
    },

    'POST /api/v1/user/update_password': async (call) => {
      const wrong = await checkPassword(call, 'oldPassword')
      // Both checks run before either can refuse. When both fail, the wrong old password is the
      // one reported.
      const password = newPassword(call)
      if (wrong || typeof password !== 'string') return wrong ?? password
      // The session's id is passed on so that the user who asks stays signed in while the
      // account's other sessions end.
      await changePassword(call.backend, call.session.account, password, call.session.id)
      return confirm(texts.saved[call.language])
    },

    'POST /api/v1/user/destroy': async (call) => {
      // Read before the wait: the same request may come twice.
      const account = ownAccount(call)
      const isOwn = cleanEmail(call.fields.text('email')) === account.email
      const wrong = await checkPassword(call, 'password')
      // With both wrong, the password's refusal is answered and nothing is said about the address.
      if (wrong || !isOwn) return wrong ?? refuse(texts.unknown[call.language])
      deleteAccount(call.backend, account)
      return confirm(texts.destroyed[call.language])
    },

    'POST /api/v1/user_email/verify_password': (call) => checkPassword(call, 'password'),

    'POST /api/v1/user_email/send_verify_code_to_new_email': (call) => {
      const { backend, fields, language } = call
      const email = fields.text('email')
      if (!isAddress(cleanEmail(email))) return refuse(texts.noAddress[language])
      if (findAccount(backend, email)) return refuse(texts.taken[language])
      // Noted before the mail goes out, so that its address is on record even if the account never
      // moves there.
      noteWishedAddress(backend, call.session.account, email)
      return sendCode(call, 'new-email', email)
    },

    'POST /api/v1/user_email/update_email': async (call) =>
      (await checkPassword(call, 'password')) ?? changeEmail(call) ?? confirm(texts.saved[call.language]),

    // For accounts that never had a password. Whoever has one must give it: see above.
    'POST /api/v1/user_email/update_email_and_password_directly': async (call) => {
      if (ownAccount(call).password) return refuse(texts.wrongPassword[call.language])
      // Checked before `changeEmail`, which writes: a refusal after it would leave the account
      // with the new address but no password.
      const password = newPassword(call)
      if (typeof password !== 'string') return password
      const refused = changeEmail(call)
      if (refused) return refused
      await changePassword(call.backend, call.session.account, password, call.session.id)
      return confirm(texts.saved[call.language])
    },
  },
}
