/** The ways into the chat for other views. Nothing is left for it before the user has passed the AI gate. */
import { getMemoUrl } from '@common/pages/memoAddress'
import { isLocalSlug } from '@web/data'
import { useSnackbar } from '@web/kit'
import { eventBus } from '@web/services'
import { passAiGate, passAiSwitch } from '@web/shell/ai'
import type { AppLink, Sheets } from '@web/shell/features'
import { translate } from '@web/shell/i18n'
import { pageRouter } from '@web/shell/router/pageRouter'
import { closeAllSheets, openSheet } from '@web/shell/sheets'
import { useAppStore, useRootStore } from '@web/store'
import { useAgentChatStore } from './store/agentChatStore'

export interface ChatWish {
  /** Sent as soon as the chat is there. */
  prompt?: string
  sessionId?: string
  /** Put into the composer. */
  memoUrls?: string[]
}

const ASK_AGENT_MAX_REFS = 10

function leaveForChat({ prompt, sessionId, memoUrls }: ChatWish): void {
  const chat = useAgentChatStore()
  chat.queuePendingSessionId(sessionId)
  chat.queueMemoReferences(memoUrls)
  if (prompt) chat.queuePrompt(prompt)
}

/** The panel belongs to the home page, and the user can switch it off. */
const hasPanel = () => useAppStore().agentEnabled && pageRouter().currentRoute.value.name === 'mine'

const showChatPage = () => void pageRouter().push('/labs/agent-chat')

/** Shows the agent's skills, tasks and settings. A sheet that is open already takes the new props. */
export async function openAgentWeixinSheet(props: Sheets['agent_weixin'] = {}): Promise<void> {
  if (await passAiGate('deeplink')) openSheet('agent_weixin', props, { forceOpen: true })
}

/** Shows the chat: in its panel, or in a narrow window in the agent's sheet. Answers whether it may open. */
export async function openAgentChat(wish: ChatWish = {}): Promise<boolean> {
  if (!(await passAiGate('shortcut'))) return false
  leaveForChat(wish)
  // The agent's own window shows the chat already.
  if (pageRouter().currentRoute.value.name === 'agent_window') return true
  if (!hasPanel()) showChatPage()
  else if (useRootStore().is_mobile) openSheet('agent_weixin', { initialPage: 'chat' }, { forceOpen: true })
  else eventBus.emit('agent-chat-panel:open')
  return true
}

export async function openAgentChatLink({ query }: Pick<AppLink, 'query'>): Promise<void> {
  if (!passAiSwitch('notification')) return
  closeAllSheets()
  await openAgentChat({ sessionId: query.session_id || query.conversation_id })
}

/** Puts links to the memos into the composer. Answers whether any went. */
export async function askAgentAboutMemos(memos: readonly { slug: string }[]): Promise<boolean> {
  // The agent reads memos at the service.
  const known = memos.filter(({ slug }) => slug && !isLocalSlug(slug))
  if (known.length < memos.length) useSnackbar().show(translate('components.multiSelect.askAgentUnsynced'))
  if (known.length === 0 || !(await passAiGate('shortcut'))) return false
  if (known.length > ASK_AGENT_MAX_REFS)
    useSnackbar().show(translate('components.multiSelect.askAgentLimit', { count: ASK_AGENT_MAX_REFS }))
  leaveForChat({ memoUrls: known.slice(0, ASK_AGENT_MAX_REFS).map(({ slug }) => getMemoUrl(slug)) })
  if (hasPanel() && !useRootStore().is_mobile) eventBus.emit('agent-chat-panel:open')
  else showChatPage()
  return true
}
