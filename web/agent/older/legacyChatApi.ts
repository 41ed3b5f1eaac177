/** The older chat service, which internal accounts still question. It answers below "/v1" of the service's origin. */
import type { Parameters } from '@common/service/signature'
import { ApiClient, servicePath } from '@web/services'

export interface LegacyChatSession {
  uuid: string
  title: string
  created_at: string
}

export interface ReplyDetails {
  questions?: string[]
  usage?: { prompt_tokens: number; completion_tokens: number }
  /** Milliseconds. */
  duration?: number
  model?: string
}

export interface StoredItem extends ReplyDetails {
  id: string
  role: string
  message: string
  context?: { reference?: unknown }
}

export interface LegacyChatFrame extends ReplyDetails {
  type: string
  content?: unknown
  /** The last frame of its reply. */
  stop?: boolean
}

type OfSession = Parameters & { uuid: string }

/** The token goes to the service's origin only, so the chat has no host of its own. */
const at = (path: string) => new URL(`/v1${path}`, ApiClient.baseUrl()).href
const stream = (path: string, body: object) => ApiClient.createEventSource(at(path), {}, { body })

export const legacyChatApi = {
  createChat: () => ApiClient.post<LegacyChatSession>(at('/session')),
  getHistoryChatList: () => ApiClient.get<LegacyChatSession[]>(at('/session/history')),
  getChatHistory: (wish: OfSession) =>
    ApiClient.get<StoredItem[]>(at(servicePath`/session/${wish.uuid}`), wish),
  deleteChat: (wish: OfSession) => ApiClient.delete(at(servicePath`/session/${wish.uuid}`), wish),
  feedbackChat: (wish: OfSession) => ApiClient.post(at(servicePath`/search/${wish.uuid}/feedback`), wish),
  getRecommendQuestions: (wish: Parameters = {}) => ApiClient.get(at('/question'), wish),
  sendChatMessage: ({ uuid, ...body }: OfSession) => stream(servicePath`/session/${uuid}/reply`, body),
  regenerateChat: ({ uuid, ...body }: OfSession) => stream(servicePath`/session/${uuid}/renew`, body),
}
