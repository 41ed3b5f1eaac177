export { fetchRelatedMemos } from './relatedMemos'
