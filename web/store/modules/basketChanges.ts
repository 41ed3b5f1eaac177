import { isRecord, isText } from '@common/checks'

/**
 * What this device has done to the basket and the service does not know yet. No clock decides between two devices:
 * one that has nothing unsent takes the service's list, and one that has applies its changes to that list.
 */
export interface PendingUpdate {
  /** The basket as it is shown here. */
  memo_slugs: string[]
  added: string[]
  removed: string[]
}

export const isPendingUpdate = (value: unknown): value is PendingUpdate | null =>
  isRecord(value) &&
  [value.memo_slugs, value.added, value.removed].every((list) => Array.isArray(list) && list.every(isText))

const without = (slugs: readonly string[], others: readonly string[]) =>
  slugs.filter((slug) => !others.includes(slug))

/** The unsent changes, once the basket has gone from `before` to `after`. */
export const withChange = (
  pending: PendingUpdate | null,
  before: readonly string[],
  after: string[],
): PendingUpdate => ({
  memo_slugs: after,
  added: after.filter((slug) => !before.includes(slug) || pending?.added.includes(slug)),
  removed: without([...new Set([...(pending?.removed ?? []), ...before])], after),
})

/** The service's list with the changes from here, in the order from here. What others added stands last. */
export const applyChanges = (
  { memo_slugs, added, removed }: PendingUpdate,
  theirs: readonly string[],
): string[] => [
  ...memo_slugs.filter((slug) => added.includes(slug) || theirs.includes(slug)),
  ...without(theirs, [...memo_slugs, ...removed]),
]
