/**
 * Tells of an answer that came while the user was elsewhere.
 *
 * none -> waits for the user to come to the window -> shown for ten seconds -> held while the pointer is on it -> gone
 * five seconds after the pointer left.
 * The last one is remembered: while it is unread, pointing at the chat's button shows it again.
 */
import { onScopeDispose, shallowRef, watch } from 'vue'
import { environment, newestWins, type TimerHandle } from '@web/services'
import { asNumber, storedValue, useAppStore } from '@web/store'
import { agentApi } from '../protocol/agentApi'
import { dataIn, trimmed } from '../protocol/loose'
import type { AgentLatestUnread, AgentSession } from '../protocol/records'
import { currentUserId } from './agentInsightFollowup'
import type { ChatState } from './chatState'
import type { Inbox } from './inbox'
import { findNewUnreadSessions, type Marks, signaturesOf } from './unread'

export type AgentNotification = AgentSession & AgentLatestUnread

const SHOWN_MS = 10_000
const SHOWN_AFTER_LEAVING_MS = 5000
/** The pointer passes between these two without leaving. */
const BANNER_OR_BUTTON = '.agent-message-banner.is-floating, .agent-chat-panel-fab'

/** When the last answer that was announced had ended: each is announced once, also over a restart. */
const bannerStamp = () => storedValue(`agent_banner_completed_at_${currentUserId()}`, asNumber(-Infinity))

export function createBanner(state: ChatState, inbox: Inbox) {
  const { clock } = environment
  const app = useAppStore()
  const { visibleConversationId: visibleId } = inbox
  const notification = shallowRef<AgentNotification | null>(null)
  const beginAnnouncement = newestWins()
  let lastAnnounced: AgentNotification | null = null
  let isHeld = false
  let isUnseen = false
  let wasRevealed = false
  let timer: TimerHandle
  /** Only what changed after this moment, and since the lists were last loaded, is news. */
  let baseline = clock.now()
  let seen: Marks = {}

  function isNews({ conversation_id }: AgentNotification): boolean {
    const session = inbox.findSession(conversation_id)
    return conversation_id !== visibleId.value && (!session || inbox.members.sessionUnread(session))
  }

  function dismissNotification(): void {
    clock.clearTimeout(timer)
    isHeld = wasRevealed = isUnseen = false
    notification.value = null
  }

  function scheduleNotificationDismiss(delay = SHOWN_AFTER_LEAVING_MS): void {
    isHeld = false
    clock.clearTimeout(timer)
    if (notification.value) timer = clock.setTimeout(dismissNotification, delay)
  }

  function holdNotification(): void {
    isHeld = true
    clock.clearTimeout(timer)
  }

  function show(record: AgentNotification): void {
    wasRevealed = false
    notification.value = lastAnnounced = record
    clock.clearTimeout(timer)
    isUnseen = true
    onUserHere()
  }

  function onUserHere(): void {
    if (!isUnseen || !environment.window.isVisible() || !environment.window.hasFocus()) return
    isUnseen = false
    if (!isHeld) scheduleNotificationDismiss(SHOWN_MS)
  }

  /** Runs whenever the lists were loaded. The service names the newest unread answer, with its first words. */
  async function announceUnread(): Promise<void> {
    // What is still being written is no news yet.
    const sessions = inbox.members.allSessions.value.filter((session) => !session.active_response_id)
    const [changed] = findNewUnreadSessions(sessions, seen, baseline, inbox.readMarks.value, visibleId.value)
    if (!app.agentEnabled) return
    const isNewest = beginAnnouncement()
    const isCurrent = state.generation.note()
    const status = dataIn(
      await agentApi.getAppStatus({ exclude_conversation_id: visibleId.value || undefined }),
    )
    if (!isNewest() || !isCurrent() || !app.agentEnabled) return
    seen = { ...seen, ...signaturesOf(sessions) }

    const latest = status.latest_unread_response ?? status.latest_unread
    const time = Date.parse(latest?.completed_at || latest?.updated_at || '')
    if (latest?.conversation_id && isNews(latest) && !(time <= bannerStamp().read())) {
      if (Number.isFinite(time)) bannerStamp().write(time)
      show({ ...inbox.findSession(latest.conversation_id), ...latest })
    } else if (changed && isNews(changed)) {
      const isSame = latest?.conversation_id === changed.conversation_id
      show({ ...changed, preview: isSame ? trimmed(latest.preview) : '' })
    }
  }

  function forget(): void {
    baseline = clock.now()
    seen = {}
    lastAnnounced = null
    dismissNotification()
  }

  watch(() => app.agentEnabled, forget, { flush: 'sync' })
  watch(
    () => notification.value && !isNews(notification.value),
    (isStale) => isStale && dismissNotification(),
    { flush: 'sync' },
  )
  onScopeDispose(environment.window.listen('focus', onUserHere))
  onScopeDispose(environment.window.listen('visible', onUserHere))
  onScopeDispose(dismissNotification)

  return {
    announceUnread,
    forget,
    members: {
      notification,
      dismissNotification,
      scheduleNotificationDismiss,
      holdNotification,
      leaveNotification(event?: Pick<PointerEvent, 'relatedTarget'>): void {
        if ((event?.relatedTarget as Element | null)?.closest?.(BANNER_OR_BUTTON)) return
        if (wasRevealed) dismissNotification()
        else scheduleNotificationDismiss()
      },
      revealNotification(): void {
        if (!app.agentEnabled || !lastAnnounced || !isNews(lastAnnounced)) return
        if (!notification.value) wasRevealed = true
        notification.value = lastAnnounced
        holdNotification()
      },
    },
  }
}
