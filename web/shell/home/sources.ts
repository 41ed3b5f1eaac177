/**
 * Sources of the home page, as its address (`#/mine?source=…`) and links name them. Some change what the main
 * column shows, the others open a sheet.
 */
import { isText } from '@common/checks'
import { hasMainView } from '../features'
import { openSheet } from '../sheets'

const settings = (initialTab: string) => () => openSheet('settings', { initialTab })

const SHEETS: ReadonlyMap<unknown, () => void> = new Map([
  ['account', settings('account')],
  ['preference', settings('preference')],
  ['mcp_clients', settings('connect')],
  ['incoming_webhook', settings('connect')],
  ['memory', settings('ai')],
  ['export', settings('data.export')],
  ['import', settings('data.import')],
  ['agent_weixin', () => openSheet('agent_weixin')],
  ['notifications', () => openSheet('notifications')],
  ['notion_sync', () => openSheet('notion_sync')],
  ['starmap', () => openSheet('cognitive_map')],
  ['feedback', () => openSheet('help_center', { syncHistory: true })],
  ['help_center', () => openSheet('help_center')],
  ['myFeedback', () => openSheet('myFeedback')],
])

/** They narrow the list of memos. */
const LIST_SOURCES: readonly unknown[] = ['wechat', 'noTagMemo']

export const isSheetSource = (source: unknown): boolean => SHEETS.has(source)

/** Whether the source says what the main column shows. */
export const isMainSource = (source: unknown): boolean =>
  LIST_SOURCES.includes(source) || (isText(source) && !isSheetSource(source) && hasMainView(source))

/** Opens the sheet that a source names, if it names one. */
export const openSourceSheet = (source: unknown): void => SHEETS.get(source)?.()
