/**
 * What the bridge script and the page say to each other. They run in separate script worlds of one
 * document, so they share no objects: each sends the other events that carry JSON texts.
 */
import type { SharedPatch, SharedState } from './sharedState'

/** Events from the page to the bridge script, and back. */
export const TO_BRIDGE = 'kovra:to-bridge'
export const FROM_BRIDGE = 'kovra:from-bridge'

export type ToBridge =
  /** Answered by `hello` before the event has ended, so a page has the state at once. */
  | { kind: 'hello' }
  | { kind: 'send'; channel: string; payload: unknown }
  | { kind: 'request'; question: number; channel: string; payload: unknown }
  /** Asks for the files that the user just dropped or pasted. */
  | { kind: 'files'; question: number }

export type FromBridge =
  | { kind: 'hello'; windowId: number; shared: SharedState }
  | { kind: 'shared'; patch: SharedPatch }
  | { kind: 'push'; channel: string; message: unknown }
  | { kind: 'answer'; question: number; value: unknown }
  | { kind: 'failure'; question: number; message: string }

/** A file that the user gave to this page. It can be read at its address until the page is left. */
export interface GivenFile {
  name: string
  type: string
  lastModified: number
  address: string
}
