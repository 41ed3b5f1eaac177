/** The two lists of conversations, chats and reminders, and what of them is unread. All windows share the marks. */
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { parseJson } from '@common/checks'
import { environment, newestWins } from '@web/services'
import { pageStorage } from '@web/store'
import { agentResponsesApi } from '../protocol/agentResponsesApi'
import { dataIn, recordOf } from '../protocol/loose'
import type { AgentSession } from '../protocol/records'
import { currentUserId } from './agentInsightFollowup'
import type { ChatState } from './chatState'
import {
  groupByDay,
  isSessionUnread,
  isSessionUnseen,
  lastResponseOf,
  type Marks,
  newestFirst,
  signaturesOf,
} from './unread'

/** Where a dot is shown: on the chat's button, or on a tab of the inbox. */
export type InboxScope = 'entry' | 'chats' | 'reminders'

const LIST_SIZE = 100

const readKey = () => `agent_inbox_read_${currentUserId()}`
const acknowledgedKey = () => `${readKey()}_reminders`
const stored = (key: string) => recordOf(parseJson(pageStorage.get(key)))

async function loadList(channel: 'api' | 'cron') {
  const outcome = await agentResponsesApi.listSessions({ page: 1, page_size: LIST_SIZE, channel })
  const listed = dataIn(outcome).sessions
  const sessions = (Array.isArray(listed) ? listed : []).flatMap((session): AgentSession[] =>
    session
      ? [
          {
            ...session,
            conversation_id: session.conversation_id || session.session_id || '',
            channel: session.channel || channel,
          },
        ]
      : [],
  )
  return { outcome, sessions }
}

export function createInbox(state: ChatState, onListsLoaded: () => void) {
  const sessions = shallowRef<AgentSession[]>([])
  const cronSessions = shallowRef<AgentSession[]>([])
  const allSessions = computed(() => newestFirst([...sessions.value, ...cronSessions.value]))
  /** What became of the last request for the lists: only then does an empty list mean that there is nothing. */
  const listState = ref<'unknown' | 'loaded' | 'failed'>('unknown')
  const readMarks = shallowRef<Marks>({})
  const acknowledged = shallowRef<Partial<Record<InboxScope, Marks>>>({})
  const isChatVisible = ref(false)
  const beginRefresh = newestWins()
  let adoptedKey = ''
  /** The conversation and answer that the service was last told to be read, or is being told. */
  let reported = ''

  const listOf = (scope: InboxScope) =>
    (scope === 'entry' ? allSessions : scope === 'chats' ? sessions : cronSessions).value
  const hasUnseen = (scope: InboxScope) =>
    computed(() =>
      listOf(scope).some((session) => isSessionUnseen(session, readMarks.value, acknowledged.value[scope])),
    )
  const findSession = (id: string) =>
    allSessions.value.find(({ conversation_id, session_id }) => conversation_id === id || session_id === id)

  function syncInboxRead(): void {
    const isSameUser = adoptedKey === readKey()
    adoptedKey = readKey()
    readMarks.value = { ...(isSameUser && readMarks.value), ...stored(readKey()) }
    acknowledged.value = { ...(isSameUser && acknowledged.value), ...stored(acknowledgedKey()) }
  }

  function acknowledgeInbox(scope: InboxScope): void {
    syncInboxRead()
    acknowledged.value = {
      ...acknowledged.value,
      [scope]: { ...acknowledged.value[scope], ...signaturesOf(listOf(scope)) },
    }
    pageStorage.set(acknowledgedKey(), JSON.stringify(acknowledged.value))
  }

  function markConversationSeen(conversationId: string, responseId: string): void {
    const session = findSession(conversationId)
    // A newer answer has not been seen.
    if (!session || (lastResponseOf(session) || responseId) !== responseId) return
    syncInboxRead()
    readMarks.value = { ...readMarks.value, ...signaturesOf([session]) }
    pageStorage.set(readKey(), JSON.stringify(readMarks.value))
  }

  async function markCurrentSessionRead(): Promise<void> {
    const conversationId = state.currentConversationId.value
    const responseId = state.lastResponseId.value
    const isSeen = isChatVisible.value && environment.window.isVisible()
    if (!isSeen || !conversationId || !responseId || state.activeResponseId.value) return
    markConversationSeen(conversationId, responseId)
    const pair = `${conversationId}:${responseId}`
    if (pair === reported) return
    reported = pair
    const outcome = await agentResponsesApi.markSessionRead(conversationId, responseId)
    if (outcome.kind !== 'done' && reported === pair) reported = ''
  }

  /** A list that cannot be loaded stays as it is. */
  async function refreshSessions({ silent = false } = {}): Promise<AgentSession[]> {
    const isNewest = beginRefresh()
    const [chats, reminders] = await Promise.all([loadList('api'), loadList('cron')])
    if (!isNewest()) return sessions.value
    const refusal = [chats.outcome, reminders.outcome].find((outcome) => outcome.kind === 'refused')
    if (refusal && !silent) state.showFailure(refusal)
    if (chats.outcome.kind === 'done') sessions.value = chats.sessions
    if (reminders.outcome.kind === 'done') cronSessions.value = reminders.sessions
    listState.value = chats.outcome.kind === 'done' && reminders.outcome.kind === 'done' ? 'loaded' : 'failed'
    syncInboxRead()
    void markCurrentSessionRead()
    onListsLoaded()
    return sessions.value
  }

  async function markAllSessionsRead(): Promise<boolean> {
    const outcome = await agentResponsesApi.markSessionsReadAll('all')
    if (outcome.kind === 'done') await refreshSessions()
    else if (outcome.kind === 'refused') state.showFailure(outcome)
    else state.setError(outcome.message, 'read_all_failed')
    return outcome.kind === 'done'
  }

  onScopeDispose(
    pageStorage.onOtherWindowChange((key) => {
      if (key === null || key.startsWith(readKey())) syncInboxRead()
    }),
  )

  return {
    readMarks,
    findSession,
    /** The conversation that the user has before their eyes. */
    visibleConversationId: computed(() => (isChatVisible.value ? state.currentConversationId.value : '')),
    reset() {
      beginRefresh()
      sessions.value = []
      cronSessions.value = []
      listState.value = 'unknown'
      reported = ''
    },
    members: {
      /** The agent is writing an answer that this window does not follow. */
      isAnsweredElsewhere: computed(() =>
        allSessions.value.some(
          ({ active_response_id: id }) => Boolean(id) && id !== state.activeResponseId.value,
        ),
      ),
      sessions,
      cronSessions,
      allSessions,
      listState,
      chatSessionGroups: computed(() => groupByDay(sessions.value)),
      cronSessionGroups: computed(() => groupByDay(cronSessions.value)),
      hasUnseenSessions: hasUnseen('entry'),
      hasUnseenChatSessions: hasUnseen('chats'),
      hasUnseenCronSessions: hasUnseen('reminders'),
      sessionUnread: (session: AgentSession) => isSessionUnread(session, readMarks.value),
      setChatVisible: (isVisible: boolean) => void (isChatVisible.value = isVisible),
      refreshSessions,
      syncInboxRead,
      acknowledgeInbox,
      markConversationSeen,
      markCurrentSessionRead,
      markAllSessionsRead,
    },
  }
}

export type Inbox = ReturnType<typeof createInbox>
