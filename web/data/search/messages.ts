/** Requests to the search worker and its answers. They carry numbers, because answers may cross. */
import type { MemoSearch } from './memoSearchEngine'

export type SearchRequest = {
  [Name in keyof MemoSearch]: { id: number; name: Name; parameters: Parameters<MemoSearch[Name]> }
}[keyof MemoSearch]

export type SearchAnswer =
  { id: number; result: unknown } | { id: number; error: { message: string; stack?: string | undefined } }
