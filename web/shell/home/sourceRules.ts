/** What `source` in the address of the home page may name. */

/** Panes of the settings, by the source that opens them. */
export const settingsSectionMap = {
  account: 'account',
  preference: 'preference',
  mcp_clients: 'connect',
  incoming_webhook: 'connect',
  memory: 'ai',
  export: 'data.export',
  import: 'data.import',
} as const

const settingsSections = Object.keys(settingsSectionMap)

const VALID_SOURCES = [
  ...settingsSections,
  'agent_weixin',
  'starmap',
  'notion_sync',
  'wechat',
  'stat',
  'rarode',
  'search',
  'notifications',
  'notify',
  'recycle',
  'feedback',
  'myFeedback',
  'noTagMemo',
]

const SHEET_PAGES = [
  ...settingsSections,
  'agent_weixin',
  'notifications',
  'feedback',
  'myFeedback',
  'help_center',
  'notion_sync',
]

/** Whether the address may name the source. Links may name "help_center" too. */
export const isValidSource = (source: unknown): boolean => VALID_SOURCES.includes(source as string)

/** Whether the source opens a sheet, in place of changing what the main column shows. */
export const isSheetPage = (source: unknown): boolean => SHEET_PAGES.includes(source as string)
