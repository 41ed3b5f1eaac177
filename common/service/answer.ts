/** Every answer of the service: `code` 0 is success, anything else a refusal with a reason. */
export interface ApiResponse<Data = unknown> {
  code: number
  message: string
  data: Data
}

/** The codes on which the client acts. */
export const ServiceCode = {
  ok: 0,
  refused: -1,
  tokenRejected: -10,
  tokenExpired: -11,
  writeConflict: -20,
  insightRunning: -32,
  aiDisabled: -33,
  captchaRejected: -40,
  securityCheck: -41,
  challengeEnded: -42,
  identityTaken: -101,
} as const

/**
 * Refusals that clients know by their text, which therefore has one language: what a change was about is gone
 * from the service.
 */
export const GoneText = {
  memo: '没有找到 memo',
  files: 'file_ids 中存在无效或已删除的附件',
} as const

/** The tokens of a session, as the sign-in and token endpoints return them. Times are Unix seconds. */
export interface ServerAuth {
  access_token: string
  access_expires_at?: number
  access_token_expires_at?: number
  expires_in?: number
  refresh_token?: string
  refresh_expires_at?: number
  refresh_token_expires_at?: number
  session_id?: string
  token_id?: string
}

/** The signed-in user as the service describes them. */
export interface User {
  id: number
  name: string
  email: string
  slug: string
  language: string
  created_at: string
  register_source: string
  access_token: string
  [flag: string]: unknown
}
