/** The card that shows a memo. Its text and its files stand in `@web/content`. */
export { default as Memo } from './card/Memo.vue'
export { isPlainClick, useClickRouting } from './card/clickRouting'
export { deleteMemos } from './card/deletion'
export type { ThreadView } from './card/memoCard'
export { default as MemoMedia } from './card/MemoMedia.vue'
export { default as SelectionMark } from './card/SelectionMark.vue'
export { momentOf, toMinute } from './card/times'
export { tellThatBasketIsFull } from './pin/basketIsFull'
