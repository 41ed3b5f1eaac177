import type { Account } from '../accounts/accounts'
import type { Backend } from '../backend'

/** What a test lets another company do. Further fields are the party's own. */
export interface OutsideMove {
  party: string
  /** Without one, the party is only there from now on. */
  state?: string
  email?: string
  [field: string]: unknown
}

/** Another company, as far as tests play it: what happens here when somebody scans, confirms or waits too long. */
export interface Party {
  /** "wechat", "notion". Several files may bring states of one party. */
  name: string
  states: Record<string, (play: { backend: Backend; account: Account | null; move: OutsideMove }) => unknown>
}

/** Whether a test plays this party. Until one does, its endpoints refuse with one plain sentence. */
export const isPlayed = ({ playedParties }: Backend, party: string): boolean => playedParties.has(party)
