/** What the pages of the small windows share: quick note, pinned memo, agent. */
export { createTransferReceiver, type TransferAnswer } from './createTransferReceiver'
export { default as FloatWindowHeader } from './FloatWindowHeader.vue'
export { useWindowFocus } from './useWindowFocus'
