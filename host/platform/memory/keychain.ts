import type { DesktopKeychain } from '../desktop'

export interface MemoryKeychain extends DesktopKeychain {
  /** What the user does at the next prompts; "missing" is a Mac without a sensor. */
  touchId: 'accepts' | 'declines' | 'missing'
  /** How often the system has prompted, and has listed its entries. */
  prompts: number
  listings: number
}

export function openMemoryKeychain(): MemoryKeychain {
  const services = new Map<string, Map<string, string>>()
  const entriesOf = (service: string) =>
    services.get(service) ?? services.set(service, new Map()).get(service)!
  const keychain: MemoryKeychain = {
    touchId: 'accepts',
    prompts: 0,
    listings: 0,
    async accounts(service) {
      keychain.listings++
      return [...entriesOf(service).keys()]
    },
    read: async (service, account) => entriesOf(service).get(account) ?? null,
    write: async (service, account, password) => void entriesOf(service).set(account, password),
    remove: async (service, account) => entriesOf(service).delete(account),
    canPromptTouchId: () => keychain.touchId !== 'missing',
    async promptTouchId() {
      keychain.prompts++
      return keychain.touchId === 'accepts'
    },
  }
  return keychain
}
