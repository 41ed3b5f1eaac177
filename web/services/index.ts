/**
 * The services of the page that is open, under the names that every view uses. They are bound once,
 * when the page starts; tests make as many clients as they like and pass them by hand.
 */
import type { HostBridge } from '@common/host/messages'
import type { Services } from './services'

export { getMergedQueryParam, getUrlQuery, mergeQuery, type RouteQuery } from './address/query'
export { servicePath } from './api/addresses'
export type * from './api/apiClient'
export type * from './api/eventStream'
export { SignedApiClient } from './api/signedApiClient'
export { shouldFinish } from './api/finishedRefusals'
export * from './api/outcome'
export * from './endpoints/insightTasks'
export * from './endpoints/paths'
export type * from './environment'
export type { BusEvents, EventBus } from './eventBus'
export type * from './network/networkManager'
export * from './services'
export { AuthError } from './session/authError'
export type { AuthRecord } from './session/authRecord'
export type * from './session/authSession'

/** The desktop host, or what stands in for it in a browser. */
export let host: HostBridge
export let ApiClient: Services['ApiClient']
export let authSession: Services['authSession']
export let eventBus: Services['eventBus']
export let networkManager: Services['networkManager']
export let urlAuthAdoption: Services['urlAuthAdoption']
export let eventTracker: Services['eventTracker']

export let agentApi: Services['agentApi']
export let agentResponsesApi: Services['agentResponsesApi']
export let relatedMemosApi: Services['relatedMemosApi']
export let memoMiscApi: Services['memoMiscApi']
export let tagTreeApi: Services['tagTreeApi']
export let insightV2Api: Services['insightV2Api']
export let insightTaskApi: Services['insightTaskApi']

/** Binds the names above. The page start calls it before anything else. */
export function usePageServices(services: Services): void {
  host = services.environment.host
  ;({ ApiClient, authSession, eventBus, networkManager, urlAuthAdoption, eventTracker } = services)
  ;({ agentApi, agentResponsesApi, relatedMemosApi, memoMiscApi, tagTreeApi } = services)
  ;({ insightV2Api, insightTaskApi } = services)
}
