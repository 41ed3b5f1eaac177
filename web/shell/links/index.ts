/** Following links that come from outside the client's own views. */
export { openAppLink, openDeepLink } from './dispatchAppLink'
