/** What the service knows of the programs that a user has connected. */

/** One authorisation of a program. */
export interface McpOAuthClient {
  client_id: string
  client_name?: string
  redirect_uris?: string[]
  authorized_at?: string
  last_authorized_at?: string
}

export interface McpStaticToken {
  id: number | string
  name?: string
  token_prefix?: string
  created_at?: string
  last_used_at?: string
  revoked?: boolean
}

export const LONGEST_TOKEN_NAME = 128
