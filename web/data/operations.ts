import { getMemos } from './queries/getMemos'

/**
 * The operations that views find on `DBUtil`. Each takes the context first and answers a promise; a
 * view calls it without the context. Inside the data layer they import each other directly.
 */
export const operations = { getMemos }
