/** The client of the support service. It shows the user nothing: the views do. */
import {
  LOCAL_SUPPORT_KEY,
  SUPPORT_APP_ID,
  type FeedbackFile,
  type FeedbackTicket,
  type FeedbackType,
  type HelpCategory,
  type HelpDocument,
  type OssStsCredentials,
} from '@common/service/support'
import type { Parameters } from '@common/service/signature'
import { authSession, environment, SignedApiClient } from '@web/services'
import { useRootStore } from '@web/store'

/**
 * `support` may be missing from the configuration; the address below then falls back to that of
 * the main service.
 */
const { support, serviceAddress } = environment.configuration

/**
 * User and token are passed as functions, so they can be asked for anew instead of being fixed
 * when the module loads.
 */
const client = new SignedApiClient(environment, {
  name: 'kefuClient',
  baseURL: `${support?.address ?? serviceAddress}/api/v1/sdk`,
  signing: { secret: support?.signingKey ?? LOCAL_SUPPORT_KEY, appId: SUPPORT_APP_ID },
  // No view of a signed-in user shows before the router has learnt who they are.
  getUserId: () => useRootStore().me?.id,
  getAccessToken: () => authSession.getAccessToken(),
})

/**
 * The first call binds the path, the second sends a payload. `Payload` defaults to void, so
 * `getOssSts()` needs no argument; spreading undefined adds no fields.
 */
const operation =
  <Data = unknown, Payload extends Parameters | void = void>(path: string, { carriesToken = false } = {}) =>
  async (payload: Payload) => {
    // The support service renews no token, and a long text outlasts one.
    const token = await authSession.ensureFreshAccessToken()
    // The token joins the body only where `carriesToken` is set and there is one. It is spread
    // last, so it would replace a `token` of the payload. `getFeedbackDetail` thus posts only
    // `order_no`, while `createFeedback` posts its fields and the token.
    return client.request<Data>('POST', path, { ...payload, ...(carriesToken && token ? { token } : {}) })
  }

/**
 * Payloads are spread into the request unchanged, so these field names are the ones that the
 * service receives.
 */
type Message = { content: string; files: FeedbackFile[] }
type NewTicket = Message & { feedback_type: FeedbackType; platform: string; version: string }
type OfTicket = { order_no: string }

/**
 * The two operations that send a user's text carry the token in the body. The types of the answers
 * are stated here and not checked at run time.
 */
export const kefuClient = {
  createFeedback: operation<unknown, NewTicket>('/feedback/create', { carriesToken: true }),
  feedbackConversation: operation<unknown, OfTicket & Message>('/feedback/chat', { carriesToken: true }),
  getFeedbackDetail: operation<{ detail?: FeedbackTicket } | null, OfTicket>('/feedback/detail'),
  getUserFeedbackList: operation<{ list?: FeedbackTicket[] } | null>('/feedback/list'),
  markFeedbackAsResolved: operation<unknown, OfTicket>('/feedback/solved'),
  getOssSts: operation<OssStsCredentials>('/aliyun/getoss'),
  getHelpCenterDocumentList: operation<{ category_list?: HelpCategory[] } | null>('/doc/list'),
  getHelpCenterDocumentDetail: operation<{ detail?: HelpDocument } | null, { doc_id: number }>('/doc/detail'),
  searchHelpCenterDocument: operation<{ doc_list?: HelpDocument[] } | null, { keyword: string }>(
    '/doc/search',
  ),
  feedbackHelpCenterDocument: operation<unknown, { doc_id: number; useful: boolean }>('/doc/feedback'),
}
