/** The programs that we offer to connect, and those that we only recognise once they are connected. */
import dayjs from 'dayjs'
import type { McpOAuthClient } from '@common/service/connections'
import { outsideAddress } from '@web/services'
import { publicAddress, say } from '../shared'

export interface Guide {
  /** The program offers kovra by itself, at this path of its site: nothing has to be copied. */
  webPath?: string
  /** Twice the width of its picture. */
  imageWidth?: number
  /** A message to send there, in place of the bare address. */
  copyKey?: string
  intro?: boolean
  token?: boolean
  notice?: boolean
}

/**
 * An app has either a key, which appName turns into a translated name, or a fixed name that is
 * shown as it is.
 */
export type McpApp = {
  match: RegExp
  redirect?: (address: string) => boolean
  guide?: Guide
  link?: () => string
} & ({ key: string; name?: undefined } | { name: string; key?: undefined })

export const mcpServerUrl = () => `${publicAddress()}/mcp`

function isOfWorkBuddy(address: string): boolean {
  const site = outsideAddress('workbuddy')?.replace(/^https?:\/\/(www\.)?/, '')
  const plain = address.toLowerCase().replace('//www.', '//')
  return plain.startsWith('workbuddy:') || (!!site && plain.includes(`//${site}/`))
}

/**
 * Base64 may contain '+', '/' and '=', which mean something else in a query, so it is encoded once
 * more.
 */
function cursorLink(): string {
  const config = encodeURIComponent(btoa(JSON.stringify({ url: mcpServerUrl() })))
  return `cursor://${outsideAddress('cursor') ?? 'anysphere.cursor-deeplink'}/mcp/install?name=kovra&config=${config}`
}

/**
 * The order counts, as matchMcpApp takes the first entry that fits. Patterns with anchors, such as
 * the one for exactly 'claude', leave longer names to the entries further down.
 */
export const MCP_APP_CATALOG: readonly McpApp[] = [
  {
    key: 'workbuddy',
    match: /workbuddy/i,
    redirect: isOfWorkBuddy,
    guide: { webPath: '/app/connectors', imageWidth: 905 },
  },
  {
    key: 'doubao',
    match: /^doubao(?!work)/i,
    guide: { webPath: '/chat/skills?view=store&tab=plugin&category_id=365018133762', imageWidth: 980 },
  },
  { key: 'chatgpt', match: /chatgpt/i, guide: { imageWidth: 860, notice: true } },
  { key: 'claude', match: /^claude$/i, guide: { imageWidth: 650 } },
  { key: 'grok', match: /grok/i, guide: { copyKey: 'guide.message', notice: true } },
  { key: 'muse', match: /muse/i, guide: { copyKey: 'apps.muse.message', notice: true } },
  {
    key: 'deepseek',
    match: /deepseek|^dsh-/i,
    guide: { intro: true, copyKey: 'guide.message', token: true },
  },
  { key: 'cursor', match: /cursor/i, link: cursorLink },
  { key: 'cherry', match: /cherry/i, link: () => 'cherrystudio://navigate/settings/mcp/builtin' },
]

/**
 * Searched after the catalogue, so the loose /claude/i here only gets what the exact pattern there
 * let pass.
 */
const EXTRA_CLIENT_MATCHERS: readonly McpApp[] = [
  { key: 'doubaowork', match: /^doubaowork/i },
  { name: 'Codex', match: /codex/i },
  { name: 'Claude Code', match: /claude/i },
  { name: 'Hermes Agent', match: /hermes/i },
  { name: 'OpenClaw', match: /openclaw/i },
  { name: 'Kimi', match: /kimi/i },
  { name: 'ZCode', match: /zcode/i },
  { name: 'CodeBuddy', match: /codebuddy/i },
]

/**
 * The first entry that fits by name or by redirect address wins. An earlier entry that fits by
 * address therefore beats a later one that fits by name.
 */
export function matchMcpApp({
  client_name,
  redirect_uris,
}: Omit<McpOAuthClient, 'client_id'>): McpApp | undefined {
  const addresses = Array.isArray(redirect_uris) ? redirect_uris.map(String) : []
  return [...MCP_APP_CATALOG, ...EXTRA_CLIENT_MATCHERS].find(
    ({ match, redirect }) => match.test(String(client_name ?? '')) || (redirect && addresses.some(redirect)),
  )
}

export const appName = (app: McpApp): string => app.name ?? say(`apps.${app.key}.name`)

/** All authorisations of one program, the newest first. */
export interface AppGroup {
  key: string
  app?: McpApp
  name: string
  clients: McpOAuthClient[]
}

/**
 * A missing or unreadable time counts as 0, so such clients go last and the sort never has to
 * compare NaN.
 */
const timeOf = ({ last_authorized_at, authorized_at }: McpOAuthClient) =>
  dayjs(last_authorized_at || authorized_at || 0).valueOf() || 0

export function groupClients(clients: readonly McpOAuthClient[]): AppGroup[] {
  // A Map keeps the place of a key when its value is set again. As the clients come newest first,
  // each group stands where its newest client put it.
  const groups = new Map<string, AppGroup>()
  // Sorts a copy, because sort would change the caller's array.
  for (const client of [...clients].sort((a, b) => timeOf(b) - timeOf(a))) {
    const app = matchMcpApp(client)
    const name = app ? appName(app) : client.client_name || client.client_id
    // Programs that aren't recognised are grouped by name, so two clients with the same name share
    // a group. One without a name stands under its client_id.
    const key = app?.key ?? name
    groups.set(key, { key, app, name, clients: [...(groups.get(key)?.clients ?? []), client] })
  }
  return [...groups.values()]
}
