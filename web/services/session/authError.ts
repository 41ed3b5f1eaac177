/** Why there is no usable token. */
export class AuthError extends Error {
  constructor(
    message: string,
    /**
     * "invalid": there is no session, or another one by now. "network": the service could not be asked, so
     * nothing is known. "stale": the answer belongs to tokens that have been replaced.
     */
    readonly kind: 'invalid' | 'network' | 'stale' = 'invalid',
  ) {
    super(message)
    this.name = 'AuthError'
  }
}
