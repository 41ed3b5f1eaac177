/**
 * The services of the page that is open, under the names that every view uses. They are bound once,
 * when the page starts; tests make as many clients as they like and pass them by hand.
 *
 * Every page loads what stands here. Take Markdown from '@web/services/page/markdown': it is large, and
 * only some views need it.
 */
export { getMergedQueryParam, getUrlQuery, mergeQuery } from './address/query'
export { isAbsolute, servicePath } from './api/addresses'
export type { Method, RequestOptions } from './api/apiClient'
export type * from './api/eventStream'
export * from './api/outcome'
export { SignedApiClient } from './api/signedApiClient'
export type * from './environment'
export type { BusEvents, EventBus } from './eventBus'
export type * from './network/networkManager'
export * from './page/clipboard'
export * from './page/elementPictures'
export * from './page/helpSite'
export { alignKeyCodes } from './page/keyCodes'
export { detectNativePlatform, hasNativeBridge } from './page/nativeBridge'
export * from './page/phoneApp'
export * from './page/platform'
export * from './page/pictures'
export * from './page/saveFile'
export * from './page/screenBounds'
export * from './page/poller'
export * from './page/useAnswer'
export * from './page/useAppConfig'
export * from './page/useBusEvents'
export * from './page/useListener'
export * from './page/useQuery'
export * from './page/useTimer'
export * from './page/useWindowWidth'
export { listenToConsole } from './pageConsole'
export * from './pageServices'
export * from './services'
export type * from './session/authSession'
export { debounce, newerWins, newestWins, oneAtATime, throttle, whenIdle } from './timers'
