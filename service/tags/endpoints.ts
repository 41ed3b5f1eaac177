export { tagEndpoints } from './tags'
export { tagTreeEndpoints } from './tagTree'
