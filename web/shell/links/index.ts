/** Following links that come from outside the client's own views. */
export { openAppLink, openDeepLink, type OpenLinkOptions } from './dispatchAppLink'
