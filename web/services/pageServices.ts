import type { HostBridge } from '@common/host/messages'
import type { ClientEnvironment } from './environment'
import type { Services } from './services'

/** What the page runs on. Views seldom need it: most of it stands behind a service. */
export let environment: ClientEnvironment
/** The desktop host, or what stands in for it in a browser. */
export let host: HostBridge
export let ApiClient: Services['ApiClient']
export let authSession: Services['authSession']
export let eventBus: Services['eventBus']
export let networkManager: Services['networkManager']
export let urlAuthAdoption: Services['urlAuthAdoption']
export let eventTracker: Services['eventTracker']

/** Binds the names above. The page start calls it before anything else. */
export function usePageServices(services: Services): void {
  environment = services.environment
  host = environment.host
  ;({ ApiClient, authSession, eventBus, networkManager, urlAuthAdoption, eventTracker } = services)
}
