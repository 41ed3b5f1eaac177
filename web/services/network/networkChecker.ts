import { networkManager } from '../pageServices'

/** The network manager in its older form: for code that asks by hand, and wants one call for each way it can turn. */
export class NetworkChecker {
  private readonly stopListening: () => void

  constructor(calls: { online?: () => void; offline?: () => void } = {}) {
    this.stopListening = networkManager.addListener((isOnline) => calls[isOnline ? 'online' : 'offline']?.())
  }

  get isOnline(): boolean {
    return networkManager.isOnline
  }

  /** Also brings the signed-in user up to date. */
  checkConnection(): Promise<boolean> {
    return networkManager.forceFullCheck()
  }

  destroy(): void {
    this.stopListening()
  }
}
