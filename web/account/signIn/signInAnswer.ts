import { isRecord, isText } from '@common/checks'
import { ServiceCode, type ServerAuth, type User } from '@common/service/answer'
import type { Outcome } from '@web/services'

/** What the service gives to whoever signed in: tokens, or in its older form the user with theirs. */
export type SignInData = { auth?: ServerAuth } & Partial<User>

/** The service wants to know that it is really the user who signs in from a new place. */
export interface LoginVerifyChallenge {
  challenge_id: string
  masked_destination?: string
  /** Seconds. */
  expires_in?: number
}

export type SignInStep =
  | { kind: 'enter'; data: SignInData }
  | { kind: 'verify'; challenge: LoginVerifyChallenge }
  /** The identity that came along can't be this account's. */
  | { kind: 'taken' }
  /** Without a field it was nobody's input that failed. */
  | { kind: 'complain'; field: 'captcha_code' | 'password' | null; message: string }

const isChallenge = (data: unknown): data is LoginVerifyChallenge =>
  isRecord(data) && isText(data.challenge_id) && data.challenge_id !== ''

/** What follows from the answer to an account and its password. */
export function stepAfterSignIn(outcome: Outcome<SignInData | null>): SignInStep {
  const { kind, message } = outcome
  if (kind === 'failed') return { kind: 'complain', field: null, message }
  if (kind === 'done') {
    const { data } = outcome
    const hasToken = data?.auth?.access_token || data?.access_token
    return data && hasToken ? { kind: 'enter', data } : { kind: 'complain', field: null, message }
  }
  if (outcome.code === ServiceCode.identityTaken) return { kind: 'taken' }
  if (outcome.code === ServiceCode.securityCheck && isChallenge(outcome.data))
    return { kind: 'verify', challenge: outcome.data }
  return {
    kind: 'complain',
    field: outcome.code === ServiceCode.captchaRejected ? 'captcha_code' : 'password',
    message,
  }
}
