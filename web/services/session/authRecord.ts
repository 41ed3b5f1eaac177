import type { ApiEnvironment } from '../environment'

/** The session as all windows keep it in their shared storage. */
export interface AuthRecord {
  access_token: string
  /** Unix seconds; null when another program renews the token. */
  access_expires_at: number | null
  refresh_token: string
  refresh_expires_at: number | null
  session_id: string
  token_id: string
  api_env: ApiEnvironment
  /** Epoch milliseconds. */
  updated_at: number
}
