import type { ApiClient } from './api/apiClient'
import { createEventTracker, type EventTracker } from './analytics/eventTracker'
import { createUrlAuthAdoption, type UrlAuthAdoption } from './address/urlAuthAdoption'
import { persistWebviewContext } from './address/webviewContext'
import { createApiClient } from './api/createApiClient'
import type { ClientEnvironment, PageState } from './environment'
import { createEventBus, type EventBus } from './eventBus'
import type { NetworkManager } from './network/networkManager'
import { createNetworkManager } from './network/createNetworkManager'
import type { AuthSession } from './session/authSession'
import { createAuthSession } from './session/createAuthSession'

/** All services of one page, or of one client in a test. */
export interface Services {
  environment: ClientEnvironment
  page: PageState
  eventBus: EventBus
  ApiClient: ApiClient
  authSession: AuthSession
  networkManager: NetworkManager
  urlAuthAdoption: UrlAuthAdoption
  eventTracker: EventTracker
  /** Takes over what the page's address hands over, and begins to listen, to renew and to count. */
  start(): void
  /** Ends their timers and listeners. */
  close(): void
}

export function createServices(environment: ClientEnvironment, page: PageState): Services {
  const authSession = createAuthSession(environment, page)
  const ApiClient = createApiClient(environment, page, authSession)
  const networkManager = createNetworkManager(environment, page, ApiClient)
  const urlAuthAdoption = createUrlAuthAdoption(environment, page, authSession, ApiClient)
  const eventTracker = createEventTracker(environment, page)
  return {
    environment,
    page,
    eventBus: createEventBus(),
    ApiClient,
    authSession,
    networkManager,
    urlAuthAdoption,
    eventTracker,
    start() {
      persistWebviewContext(environment)
      urlAuthAdoption.adoptUrlApiEnv()
      urlAuthAdoption.adoptUrlTokens()
      void authSession.bootstrap()
      void networkManager.init()
      // The desktop host looks after the connection for all its windows.
      if (environment.host.kind === 'browser') networkManager.startAutoCheck()
      void eventTracker.init()
    },
    close() {
      eventTracker.destroy()
      authSession.close()
      networkManager.destroy()
    },
  }
}
