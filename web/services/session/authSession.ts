import type { ServerAuth } from '@common/service/answer'
import type { AuthRecord } from './authRecord'

export type ApplyResult = 'accepted' | 'stale' | 'session-changed' | 'invalid'

export interface ApplyOptions {
  /** Refuses the tokens when a sign-out came in between. */
  expectedGen?: number
  force?: boolean
  replaceRefreshToken?: boolean
  ignoreExpiry?: boolean
}

/** The session's tokens, shared by all windows of the client. */
export interface AuthSession {
  /** Starts listening to other windows and renewing in time; settles when the session can be used. */
  bootstrap(): Promise<void>
  readAuth(): AuthRecord | null
  getAccessToken(): string
  getRefreshToken(): string
  getSessionId(): string
  /** Grows with every sign-out in any window. What was asked under an older one is void. */
  getGeneration(): number
  hasSession(): boolean
  isAccessExpiring(seconds?: number): boolean
  /** Takes over the tokens that the service gave at sign-in. */
  applyAuth(auth: ServerAuth, options?: ApplyOptions): ApplyResult
  updateRefreshToken(refreshToken: string): boolean
  /** The current token, renewed first if it is about to expire. Never rejects. */
  ensureFreshAccessToken(longestWait?: number): Promise<string>
  refresh(reason?: string, expectedGen?: number): Promise<string>
  ensureSessionReady(): Promise<void>
  waitForAuthReady(timeout?: number): Promise<void>
  /** A token with which a rejected request can be sent again, or null. */
  recoverRejectedRequest(rejectedToken: string): Promise<string | null>
  /** Ends the session on the service; says nothing of failures. */
  logoutRemote(): Promise<void>
  /** Ends the session in every window. */
  clearSession(reason: string): void
  /** Runs after every change of the session; answers a function that ends it. */
  subscribe(listener: () => void): () => void
  getWidgetSession(): WidgetSession | null
  /** Ends what `bootstrap` started. */
  close(): void
}

export interface WidgetSession {
  accessToken: string
  accessExpiresAt: number | null
  refreshToken: string
  refreshExpiresAt: number | null
}
