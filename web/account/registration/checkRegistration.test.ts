import { expect, test } from 'vitest'
import { checkRegistration } from './checkRegistration'

const complete = {
  email: 'ana@example.org',
  verify_code: '123456',
  nickname: 'Ana',
  password: 'secret_1!，',
  password_again: 'secret_1!，',
  agree: 'on',
}
const repeated = (password: string) => ({ password, password_again: password })

test.each([
  ['nothing is missing', {}, true, null],
  ['different passwords come before all else', { email: '', password: 'a' }, true, 'password_not_same'],
  ['an address', { email: '', ...repeated('') }, true, 'email_needed'],
  ['a password', repeated(''), true, 'password_needed'],
  ['no symbols in the password', repeated('a+b'), true, 'password_format'],
  ['no blanks either', repeated('a b'), true, 'password_format'],
  ['a code, where the service asks for one', { verify_code: '' }, true, 'verify_code_needed'],
  ['no code elsewhere', { verify_code: '' }, false, null],
  ['the terms', { agree: '' }, true, 'terms_need_agree'],
])('a registration needs: %s', (_, changes, needsCode, text) => {
  expect(checkRegistration({ ...complete, ...changes }, needsCode)?.text ?? null).toBe(text)
})
