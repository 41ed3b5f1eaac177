export type NetworkListener = (isOnline: boolean, source: string) => void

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
  startAutoCheck(): void
  stopAutoCheck(): void
  destroy(): void
}
