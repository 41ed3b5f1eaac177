/** What a link means to the client. */
export type LinkKind =
  | 'blocked'
  | 'miniprogram'
  /** Runs a scheduled task of the agent. */
  | 'agent_cron'
  | 'agent_chat'
  | 'notifications'
  | 'memo'
  /** A page of the phone app that shows another address. */
  | 'webview'
  /** A source of the home page, "/mine?source=stat". */
  | 'mine_source'
  | 'annual_report'
  | 'cognitive_map'
  /** A page of the client that any link may open. */
  | 'spa'
  | 'labs'
  /** On a site of the service. */
  | 'kovra_http'
  | 'external'
  | 'unknown_kovra'
  | 'relative'
  | 'unknown'

export interface AppLink {
  kind: LinkKind
  /** The text of the link, trimmed. */
  href: string
  path: string
  query: Record<string, string>
  /** Of a "memo": empty when the link names none. */
  slug?: string
  /** Of a "webview": the address that it shows. */
  innerUrl?: string
  /** Of "kovra_http" and "external". */
  httpUrl?: string
}
