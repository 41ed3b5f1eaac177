import type { CheckRhythm } from './checkRhythm'

export type NetworkListener = (isOnline: boolean, source: string) => void

export interface NetworkStatus {
  isOnline: boolean
  isChecking: boolean
  /** Milliseconds since 1970, as of each last check; 0 before the first. */
  lastCheckTime: number
  lastSuccessfulCheck: number
  rhythm: CheckRhythm
}

export interface NetworkConfig {
  /** How long a check waits for an answer, in milliseconds. */
  timeout: number
  /** What a full check asks for, at the service, and a light one, at any address. */
  checkUrl: string
  lightweightCheckUrl: string
}

/** Knows whether the page is online. It starts as offline and learns better at once. */
export interface NetworkManager {
  readonly isOnline: boolean
  /** Asks the host, or the web view, and starts to listen to both. */
  init(): Promise<void>
  /** Runs at every change of the verdict; answers a function that ends it. */
  addListener(listener: NetworkListener): () => void
  /**
   * Runs one second after the connection came back, for a signed-in user, on pages that sync. The first
   * verdict after the start counts too.
   */
  onBackOnline(run: () => void): () => void
  checkNetworkStatus(source?: string): Promise<boolean>
  /** Also brings the record of the signed-in user up to date, and tries twice more when it fails. */
  forceFullCheck(): Promise<boolean>
  /** For whoever looks after the checks themselves. No view does. */
  getStatus(): NetworkStatus
  updateConfig(changes: Partial<NetworkConfig>): void
  startAutoCheck(): void
  stopAutoCheck(): void
  destroy(): void
}
