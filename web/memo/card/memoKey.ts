import type { MemoRecord } from '@web/data'

/** Tells the cards of a list apart. It stays when the service gives the memo a slug, or when the memo is pulled. */
export const memoKey = ({ slug, fake_slug }: MemoRecord): string => fake_slug || slug
