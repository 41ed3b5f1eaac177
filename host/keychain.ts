/**
 * Passwords that sign-ins have saved in the keychain of macOS. Everywhere else it is as if that were empty.
 *
 * Listing and reading take turns, since either may make the system ask the user. The names of the accounts are
 * also kept in the settings, so that suggesting them asks nothing.
 */
import { isText } from '@common/checks'
import type { CredentialStatus } from '@common/host/messages'
import type { HostBasics } from './basics'
import { EnhancedLogger } from './log/logging'
import type { DesktopKeychain, DesktopWindow } from './platform/desktop'

const log = new EnhancedLogger('credentials')
const SERVICE = 'kovra-desktop-account'
const NAMES = 'credentialAccountNames'
const TOUCH_ID_REASON = '请验证 Touch ID 以填充已保存密码'

/** Whether Touch ID is asked for: never, where the Mac has it, or in any case, so that without it nothing is read. */
export type Proof = 'none' | 'if-possible' | 'always'

const cleanNames = (names: unknown): string[] => [
  ...new Set((Array.isArray(names) ? names : []).flatMap((name) => (isText(name) && name.trim()) || [])),
]

export class Credentials {
  private names: string[] | null = null
  private lastTurn: Promise<unknown> = Promise.resolve()
  /** Two pages that ask the same at once cause one prompt. */
  private readonly reads = new Map<string, Promise<string>>()

  constructor(private readonly needs: Pick<HostBasics, 'desktop' | 'store'>) {}

  private get keychain(): DesktopKeychain | undefined {
    const { system, keychain } = this.needs.desktop
    return system === 'mac' ? keychain : undefined
  }

  status(): CredentialStatus {
    const { system, keychain } = this.needs.desktop
    return {
      platform: system,
      isCredentialPlatform: system === 'mac',
      hasKeychainModule: keychain !== undefined,
      keychainModuleLoadError: keychain ? '' : 'unavailable',
      canPromptTouchID: this.keychain?.canPromptTouchId() ?? false,
    }
  }

  async list(query: string): Promise<string[]> {
    const { keychain } = this
    if (!keychain) return []
    const names = this.knownNames() ?? (await this.inTurn(() => this.askForNames(keychain)))
    const wanted = query.trim().toLowerCase()
    return names.filter((name) => name.toLowerCase().includes(wanted))
  }

  get(account: string, proof: Proof, from: DesktopWindow): Promise<string> {
    const { keychain, reads } = this
    if (!keychain || !account.trim()) return Promise.resolve('')
    const key = `${proof} ${account.trim()}`
    const read =
      reads.get(key) ??
      this.inTurn(() => readPassword(keychain, account.trim(), proof, from)).finally(() => reads.delete(key))
    reads.set(key, read)
    return read
  }

  async save(account: string, password: string): Promise<boolean> {
    if (!this.keychain || !account.trim() || !password) return false
    await this.keychain.write(SERVICE, account.trim(), password)
    this.keepNames([...(this.knownNames() ?? []), account])
    log.info('credentials:save success')
    return true
  }

  async delete(account: string): Promise<boolean> {
    if (!this.keychain || !account.trim()) return false
    const wasThere = await this.keychain.remove(SERVICE, account.trim())
    this.keepNames((this.knownNames() ?? []).filter((name) => name !== account.trim()))
    log.info('credentials:delete result', wasThere)
    return wasThere
  }

  private knownNames(): string[] | null {
    const stored = cleanNames(this.needs.store.get(NAMES))
    return (this.names ??= stored.length > 0 ? stored : null)
  }

  private keepNames(names: readonly string[]): string[] {
    this.names = cleanNames(names)
    this.needs.store.set(NAMES, this.names)
    return this.names
  }

  private async askForNames(keychain: DesktopKeychain): Promise<string[]> {
    try {
      return this.knownNames() ?? this.keepNames(await keychain.accounts(SERVICE))
    } catch (error) {
      log.error('credentials:list', error)
      return (this.names = [])
    }
  }

  private inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const result = this.lastTurn.then(work)
    this.lastTurn = result.catch(() => undefined)
    return result
  }
}

async function readPassword(keychain: DesktopKeychain, account: string, proof: Proof, from: DesktopWindow) {
  if (proof !== 'none') {
    // A prompt over another program would be answered without knowing what for.
    if (!from.state.isVisible || !from.state.isFocused) return ''
    const isProven = keychain.canPromptTouchId()
      ? await keychain.promptTouchId(TOUCH_ID_REASON)
      : proof !== 'always'
    if (!isProven) return ''
  }
  const password = await keychain.read(SERVICE, account)
  log.info('credentials:get result', { isFound: Boolean(password) })
  return password ?? ''
}
