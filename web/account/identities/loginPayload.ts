import { isRecord, isText } from '@common/checks'
import type { ServerAuth, User } from '@common/service/answer'
import type { SignInData } from '../signIn/signInAnswer'

/** What the service answers to somebody who comes from WeChat, Apple or Huawei. */
export interface LoginPayload {
  /** There when the identity has an account. */
  session: SignInData | null
  bindingToken: string
  phoneRegisterToken: string
  phone: string
  /** All of it: the fields that name the identity differ by company. */
  account: Record<string, unknown>
}

export const textIn = (record: Record<string, unknown>, ...names: string[]): string =>
  names.map((name) => record[name]).find((value): value is string => isText(value) && value !== '') ?? ''

/** A user without a token is nobody who could enter. */
function sessionIn({ auth, user }: Record<string, unknown>): SignInData | null {
  if (isRecord(auth) && auth.access_token) return { auth: auth as unknown as ServerAuth }
  return isRecord(user) && user.access_token ? (user as User) : null
}

export function normalizeLoginPayload(data: unknown): LoginPayload {
  const account = isRecord(data) ? data : {}
  return {
    session: sessionIn(account),
    bindingToken: textIn(account, 'binding_token'),
    phoneRegisterToken: textIn(account, 'phone_register_token'),
    phone: textIn(account, 'phone', 'mobile', 'verified_phone'),
    account,
  }
}
