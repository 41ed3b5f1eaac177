/**
 * What other features do with a memo. Cards offer an entry only while its feature is there; a feature says so when
 * it starts:
 *
 *     start: () => offerMemoAction('share', (memo) => openShareSheet(memo))
 */
import { shallowReactive } from 'vue'
import type { MemoRecord } from '@web/data'

export type OfferedAction =
  | 'share'
  | 'open-new-window'
  | 'join-float'
  | 'show-memo-insight'
  /** Shows the memos that the service finds related. */
  | 'show-recommend'
  | 'add-linked-memo'
  | 'open-history'

type Run = (memo: MemoRecord, card: HTMLElement | null) => unknown

const offered = shallowReactive(new Map<OfferedAction, Run>())

export const offerMemoAction = (action: OfferedAction, run: Run): void => void offered.set(action, run)

export const isOffered = (action: OfferedAction): boolean => offered.has(action)

export const runOffered = (action: OfferedAction, memo: MemoRecord, card: HTMLElement | null): unknown =>
  offered.get(action)?.(memo, card)
