export { basketEndpoints } from './basket'
export { pullEndpoints } from './pulls'
export { versionEndpoints } from './versions'
export { memoEndpoints } from './writes'
