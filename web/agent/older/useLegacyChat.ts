/** The conversation of one window of the older chat. Answers may overlap: each stream fills its own message. */
import { computed, onScopeDispose, reactive, ref } from 'vue'
import { parseJson } from '@common/checks'
import { DBUtil } from '@web/data'
import { type EventStream, newestWins } from '@web/services'
import { recordOf, textOf } from '../protocol/loose'
import { useChatStore } from '../store/parkedChat'
import { memoContentToText } from '../text/useMemoLabels'
import {
  legacyChatApi,
  type LegacyChatFrame,
  type LegacyChatSession,
  type ReplyDetails,
  type StoredItem,
} from './legacyChatApi'
import { storedSettingInfo } from './settingInfo'

/**
 * A user's words stand in content, an answer's in reply.
 */
export interface LegacyChatMessage extends ReplyDetails {
  id: string
  role: string
  content?: string
  reply?: string
  progress?: string
  references?: { id: string; content: string }[]
  msgType?: string
  loading?: boolean
}

const DEFAULT_TITLE = '历史对话'
const GREETING: LegacyChatMessage = {
  id: 'welcome',
  role: 'assistant',
  msgType: 'welcome',
  reply:
    '😊 Hi，我是你的 AI 小助手，我可以帮你从你的笔记库中快速智能的查找内容，快来向我提问试试。更多其它功能正在开发中。',
}

/**
 * Callers do not wait for it: the references appear on the message later, so an answer must be
 * reactive when it is passed in.
 */
async function lookUpReferences(message: LegacyChatMessage, named: unknown): Promise<void> {
  if (!Array.isArray(named)) return
  const memos = await DBUtil.getSlugList(named.map((reference) => textOf(recordOf(reference).id)))
  message.references = memos.map(({ slug, content }) => ({ id: slug, content: memoContentToText(content) }))
}

/**
 * Reply frames are added to the text so far and clear the progress line. The finish frame lays its
 * details over the answer, but the id made here stays. Frames of other types change nothing.
 */
function applyFrame(answer: LegacyChatMessage, { type, content, ...details }: LegacyChatFrame): void {
  if (type === 'progress') answer.progress = textOf(content)
  else if (type === 'reference') void lookUpReferences(answer, content)
  else if (type === 'reply' && content !== null)
    Object.assign(answer, { reply: answer.reply + textOf(content), progress: '' })
  else if (type === 'finish')
    Object.assign(answer, details, { id: answer.id, role: 'assistant', msgType: type })
}

function messageOf({ message, context, ...item }: StoredItem): LegacyChatMessage {
  if (item.role !== 'assistant') return { ...item, content: message }
  // The lookup writes to this proxy after the list is already shown; on the plain object the
  // change would go unseen.
  const answer = reactive({ ...item, reply: message })
  void lookUpReferences(answer, context?.reference)
  return answer
}

export function useLegacyChat() {
  const parked = useChatStore()
  const session = ref(parked.currentChat as LegacyChatSession | null)
  // Session and messages are taken out before $reset puts the store back to its initial state.
  const messages = ref(session.value ? (parked.messageList as LegacyChatMessage[]) : [GREETING])
  parked.$reset()
  const title = ref(DEFAULT_TITLE)
  const settingInfo = ref(storedSettingInfo.read())
  // An empty list counts as fresh too.
  const isFresh = computed(() => messages.value.every(({ msgType }) => msgType === 'welcome'))
  const streams = new Set<EventStream>()
  // Creating and picking share it, so each can tell whether a newer switch has begun while it
  // waited.
  const beginSwitch = newestWins()

  function closeStreams(): void {
    streams.forEach((stream) => stream.close())
    streams.clear()
  }
  onScopeDispose(closeStreams)

  /** The service names a conversation after its first question. */
  async function refreshTitle(): Promise<void> {
    const outcome = await legacyChatApi.getHistoryChatList()
    if (outcome.kind !== 'done') return
    // The session is read after the wait, so the title belongs to the conversation now on screen.
    // If the list lacks it or its title is empty, the present title stays.
    title.value = outcome.data?.find(({ uuid }) => uuid === session.value?.uuid)?.title || title.value
  }

  async function createSession(): Promise<void> {
    const isNewest = beginSwitch()
    const outcome = await legacyChatApi.createChat()
    if (outcome.kind !== 'done' || !isNewest()) return
    session.value = outcome.data
    void refreshTitle()
  }

  // The answer is not in the list yet; its first understood frame puts it there. Several answers
  // can stream at once, each through its own closure.
  function readAnswer(stream: EventStream): void {
    const answer = reactive<LegacyChatMessage>({
      ...settingInfo.value,
      id: crypto.randomUUID(),
      role: 'assistant',
      reply: '',
      loading: true,
    })
    function end(): void {
      answer.loading = false
      stream.close()
      streams.delete(stream)
    }
    streams.add(stream)
    stream.onmessage = ({ data }) => {
      const frame = recordOf(parseJson(data)) as Partial<LegacyChatFrame>
      // A frame with neither type nor stop is logged and passed over, and the stream goes on. A
      // bare stop frame still ends the answer.
      if (!frame.type && !frame.stop)
        return console.warn('The older chat sent a frame that is not understood')
      // The greeting leaves with the first answer that comes in.
      if (!messages.value.includes(answer))
        messages.value = [...messages.value.filter(({ msgType }) => msgType !== 'welcome'), answer]
      applyFrame(answer, { type: '', ...frame })
      if (!frame.stop) return
      end()
      void refreshTitle()
    }
    // What has arrived of the answer stays on screen.
    stream.onerror = (failure) => {
      console.error('An answer of the older chat broke off', failure)
      end()
    }
  }

  /** Answers whether the question went. */
  async function ask(message: string): Promise<boolean> {
    if (!message.trim()) return false
    // If the creation fails, the session is still null and the question is not sent.
    if (!session.value) await createSession()
    if (!session.value) return false
    readAnswer(legacyChatApi.sendChatMessage({ uuid: session.value.uuid, ...settingInfo.value, message }))
    // Although the stream is opened first, the question stands before its answer, since frames
    // arrive only after this code has run.
    messages.value.push({ id: crypto.randomUUID(), role: 'user', content: message })
    return true
  }

  /** The last question is answered again with them. */
  function saveSettings(): void {
    // The settings are stored even when there is no answer to renew.
    storedSettingInfo.write(settingInfo.value)
    if (session.value && !isFresh.value)
      readAnswer(legacyChatApi.regenerateChat({ uuid: session.value.uuid, ...settingInfo.value }))
  }

  // The streams are closed first: a later frame of the former conversation would otherwise add its
  // answer to the new list.
  function show(next: LegacyChatSession | null, list: LegacyChatMessage[]): void {
    closeStreams()
    session.value = next
    title.value = next?.title || DEFAULT_TITLE
    messages.value = list
  }

  /** Until its messages are there the former conversation stays, and takes the questions. */
  async function pick(entry: LegacyChatSession): Promise<void> {
    const isNewest = beginSwitch()
    const outcome = await legacyChatApi.getChatHistory({ uuid: entry.uuid })
    // The stored items are turned into messages only for the newest choice, so an overtaken one
    // looks up no memos.
    if (outcome.kind === 'done' && isNewest()) show(entry, (outcome.data ?? []).map(messageOf))
  }

  function newChat(): Promise<void> {
    // The greeting shows at once, without a session. A question asked before the service replies
    // begins a creation of its own, which overtakes this one.
    show(null, [GREETING])
    return createSession()
  }

  /** Leaves the conversation for the next window. */
  function park(): void {
    parked.setCurrentChat(session.value)
    // The list is copied, but its messages are the same objects.
    parked.setMessageList([...messages.value])
  }

  return { messages, title, settingInfo, isFresh, ask, saveSettings, pick, newChat, park }
}
