import type { ApiClient } from './api/apiClient'
import type { ClientEnvironment, PageState } from './environment'
import type { EventBus } from './eventBus'
import type { NetworkManager } from './network/networkManager'
import type { AuthSession } from './session/authSession'

/** All services of one page, or of one client in a test. Made by `createServices(environment, page)`. */
export interface Services {
  environment: ClientEnvironment
  page: PageState
  eventBus: EventBus
  ApiClient: ApiClient
  authSession: AuthSession
  networkManager: NetworkManager
}

export type CreateServices = (environment: ClientEnvironment, page: PageState) => Services
