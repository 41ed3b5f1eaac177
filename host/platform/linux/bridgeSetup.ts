import type { SharedState } from '../../../common/host/sharedState'

/** What the bridge script of a page knows when it begins. */
export interface BridgeSetup {
  windowId: number
  shared: SharedState
  /** Null where the user wants no blinking. */
  caret: CaretRhythm | null
}

export interface CaretRhythm {
  /** How long the caret is there, and then away. */
  intervalMs: number
  /** How long it blinks after the last key or click. */
  restsAfterMs: number
}
