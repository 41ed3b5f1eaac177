/**
 * What became of a request. The difference between the last two is what keeps memos safe: after a
 * refusal the service knows the request and won't have it; after a failure nobody knows whether it
 * arrived, and it must be tried again.
 */
export type Outcome<Data = unknown> = Done<Data> | Refused | Failed

export interface Done<Data> {
  kind: 'done'
  data: Data
  message: string
}

/** The service answered with a code other than 0 (`ServiceCode`). */
export interface Refused {
  kind: 'refused'
  code: number
  message: string
  data: unknown
  /** A closer reason, which some endpoints name beside the code. */
  error?: unknown
}

export interface Failed {
  kind: 'failed'
  reason: FailureReason
  /** The HTTP status, when there was an answer at all. */
  status?: number
  /** What the answer held, if it could be read. */
  body?: unknown
  /** For the user, in their language. */
  message: string
}

export type FailureReason =
  | 'timeout'
  /** No answer reached the page: no connection, or no service. */
  | 'no-answer'
  /** An HTTP status that tells of an error. */
  | 'bad-status'
  /** Something other than the service answered, a proxy's page for instance. */
  | 'not-the-service'
  /** The caller gave up. */
  | 'aborted'

/** A refusal or failure, for callers that let it pass up to whoever shows it. */
export class RequestError extends Error {
  constructor(
    readonly outcome: Refused | Failed,
    message = outcome.message,
  ) {
    super(message)
    this.name = 'RequestError'
  }
}

/** The data of a finished request; throws a `RequestError` for all else. */
export function dataOf<Data>(outcome: Outcome<Data>, messageWhenEmpty = ''): Data {
  if (outcome.kind === 'done') return outcome.data
  throw new RequestError(outcome, outcome.message || messageWhenEmpty)
}
