/** The saved passwords, for the sign-in page and the lock. */
import { isRecord, isText } from '@common/checks'
import type { HostBasics } from '../basics'
import { Credentials } from '../keychain'
import { anything, nothing, request, type Channel } from './ipcHub'

/**
 * Anything but a record counts as having no fields, so the readers below need no check of their
 * own.
 */
const fieldOf = (payload: unknown, name: string): unknown => (isRecord(payload) ? payload[name] : undefined)
const textOf = (value: unknown) => (isText(value) ? value : '')
/**
 * The account may come as plain text or as the `account` field of a record; anything else becomes
 * an empty text.
 */
const accountOf = (payload: unknown) => textOf(isText(payload) ? payload : fieldOf(payload, 'account'))

/**
 * `requirePrompt` counts only together with `requireBiometric`: both give `always`, the second
 * alone `if-possible`, the first alone `none`. Just the value true counts, not a text like "true".
 */
function proofOf(payload: unknown) {
  if (fieldOf(payload, 'requireBiometric') !== true) return 'none'
  return fieldOf(payload, 'requirePrompt') === true ? 'always' : 'if-possible'
}

export function credentialChannels(needs: Pick<HostBasics, 'desktop' | 'store'>): readonly Channel[] {
  const credentials = new Credentials(needs)
  const unavailable = {
    platform: needs.desktop.system,
    isCredentialPlatform: false,
    hasKeychainModule: false,
    keychainModuleLoadError: 'unavailable',
    canPromptTouchID: false,
  }
  // The `map` at the end takes all these channels out of the log, as accounts and passwords pass
  // through them. One added to the list is covered too.
  return [
    request('credentials:status', nothing, unavailable, () => credentials.status()),
    request('credentials:list', anything, [], (payload) =>
      credentials.list(textOf(fieldOf(payload, 'query'))),
    ),
    request('credentials:get', anything, '', (payload, from) =>
      credentials.get(accountOf(payload), proofOf(payload), from),
    ),
    request('credentials:save', anything, false, (payload) =>
      credentials.save(accountOf(payload), textOf(fieldOf(payload, 'password'))),
    ),
    request('credentials:delete', anything, false, (payload) => credentials.delete(accountOf(payload))),
  ].map((channel) => ({ ...channel, isLogged: false }))
}
