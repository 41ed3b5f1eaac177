import type { Outcome } from '@web/services'

/** Writes to the log, for support, that a request got no answer. A refusal is an answer. */
export function logFailure(text: string, outcome: Outcome): void {
  if (outcome.kind === 'failed') console.error(text, outcome.reason, outcome.status ?? '', outcome.message)
}
