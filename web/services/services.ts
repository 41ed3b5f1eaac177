import type { ApiClient } from './api/apiClient'
import { createUrlAuthAdoption, type UrlAuthAdoption } from './address/urlAuthAdoption'
import { createApiClient } from './api/createApiClient'
import { createEndpoints, type Endpoints } from './endpoints/endpoints'
import type { ClientEnvironment, PageState } from './environment'
import { createEventBus, type EventBus } from './eventBus'
import type { NetworkManager } from './network/networkManager'
import { createNetworkManager } from './network/createNetworkManager'
import type { AuthSession } from './session/authSession'
import { createAuthSession } from './session/createAuthSession'

/** All services of one page, or of one client in a test. */
export interface Services extends Endpoints {
  environment: ClientEnvironment
  page: PageState
  eventBus: EventBus
  ApiClient: ApiClient
  authSession: AuthSession
  networkManager: NetworkManager
  urlAuthAdoption: UrlAuthAdoption
  /** Ends their timers and listeners. */
  close(): void
}

export function createServices(environment: ClientEnvironment, page: PageState): Services {
  const authSession = createAuthSession(environment, page)
  const ApiClient = createApiClient(environment, page, authSession)
  const networkManager = createNetworkManager(environment, page, ApiClient)
  return {
    environment,
    page,
    eventBus: createEventBus(),
    ApiClient,
    authSession,
    networkManager,
    ...createEndpoints(environment, ApiClient, authSession),
    urlAuthAdoption: createUrlAuthAdoption(environment, page, authSession, ApiClient),
    close() {
      authSession.close()
      networkManager.destroy()
    },
  }
}
