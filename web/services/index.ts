/**
 * The services of the page that is open, under the names that every view uses. They are bound once,
 * when the page starts; tests make as many clients as they like and pass them by hand.
 */
import type { HostBridge } from '@common/host/messages'
import type { ApiClient as ApiClientType } from './api/apiClient'
import type { EventBus } from './eventBus'
import type { NetworkManager } from './network/networkManager'
import type { Services } from './services'
import type { AuthSession } from './session/authSession'

export type * from './api/apiClient'
export type * from './api/eventStream'
export { shouldFinish } from './api/finishedRefusals'
export * from './api/outcome'
export type * from './environment'
export type { BusEvents, EventBus } from './eventBus'
export type * from './network/networkManager'
export * from './services'
export { AuthError } from './session/authError'
export type { AuthRecord } from './session/authRecord'
export type * from './session/authSession'

export let ApiClient: ApiClientType
export let authSession: AuthSession
export let eventBus: EventBus
export let networkManager: NetworkManager
/** The desktop host, or what stands in for it in a browser. */
export let host: HostBridge

/** Binds the names above. The page start calls it before anything else. */
export function usePageServices(services: Services): void {
  ;({ ApiClient, authSession, eventBus, networkManager } = services)
  host = services.environment.host
}
