/** Passwords that are saved in the keychain of macOS. Anywhere else, and after any failure, there are none. */
import { host } from '@web/services'

export const canUseSystemCredential = (): boolean => host.kind === 'desktop' && host.shared.system === 'mac'

const orElse = <Answer>(nothing: Answer, ask: () => Promise<Answer>) =>
  canUseSystemCredential() ? ask().catch(() => nothing) : Promise.resolve(nothing)

export const loadCredentialAccounts = (query: string) =>
  orElse<readonly string[]>([], () => host.request('credentials:list', { query }))

/** Behind Touch ID. With `requirePrompt`, a Mac that can't ask for that gives nothing. */
export const readSavedPassword = (account: string, { requirePrompt = false } = {}) =>
  orElse('', () =>
    host.request('credentials:get', { account: account.trim(), requireBiometric: true, requirePrompt }),
  )

export const savePassword = (account: string, password: string) =>
  orElse(false, () =>
    host.request('credentials:save', { account: account.trim(), password: password.trim() }),
  )

export const forgetPassword = (account: string) =>
  orElse(false, () => host.request('credentials:delete', { account }))

export const isTouchIdAvailable = () =>
  orElse(false, async () => {
    const status = await host.request('credentials:status')
    return status.isCredentialPlatform && status.hasKeychainModule && status.canPromptTouchID
  })
