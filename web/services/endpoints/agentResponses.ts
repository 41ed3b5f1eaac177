/*
 * Puts questions to the agent, either for one whole answer or as a stream of events, and manages
 * the sessions and files around them. Both ways of asking share the same defaults for the body and
 * the same request id, so a change to one of these rules reaches both. Ordinary calls go through
 * the ApiClient, streams through its createEventSource, and file contents directly through the
 * environment's fetch, with the session's token added only for the service's own addresses.
 */
import type { Parameters } from '@common/service/signature'
import { isAbsolute, servicePath } from '../api/addresses'
import type { ApiClient, RequestOptions } from '../api/apiClient'
import type { EventStream } from '../api/eventStream'
import type { ClientEnvironment } from '../environment'
import type { AuthSession } from '../session/authSession'

/** What the agent is asked. */
export interface AgentResponseRequest {
  /** The agent goes on working when nobody listens any more. True unless given. */
  background?: boolean
  /**
   * The client_message_id becomes the request id when the headers bring none.
   */
  metadata?: { client_message_id?: string; [field: string]: unknown }
  [field: string]: unknown
}

/**
 * Hides the platform's Headers within this module. It is a plain record, so names are matched by
 * exact case.
 */
type Headers = Record<string, string>

const SILENT = { silent: true }
const EVENT_STREAM = { Accept: 'text/event-stream' }

/** The id by which the service knows a question that is asked twice. */
function requestIdOf({ metadata }: AgentResponseRequest, headers: Headers): Headers {
  // A header given by the caller wins over the message id, and an empty id sends no header from
  // here.
  const id = headers['X-Client-Request-Id'] ?? metadata?.client_message_id
  return id ? { 'X-Client-Request-Id': id } : {}
}

/** The agent's answers, the conversations they belong to, and their files. */
export function createAgentResponsesApi(
  environment: ClientEnvironment,
  ApiClient: ApiClient,
  authSession: AuthSession,
) {
  const { get, post, delete: remove, createEventSource } = ApiClient
  // Only a missing or null value becomes true; an explicit false is kept.
  const withBackground = (body: AgentResponseRequest) => ({ ...body, background: body.background ?? true })

  return {
    // A File brings its own name; a bare Blob has none and is sent as image.jpg.
    uploadAgentFile: (file: Blob, name = file instanceof File ? file.name : 'image.jpg') =>
      post<{ file_id: string }>('/agent/files', {}, { silent: 'failures', file: { content: file, name } }),

    createResponse(body: AgentResponseRequest, headers: Headers = {}) {
      // The question travels as ready-made JSON in rawBody, while the parameters stay empty. The
      // caller's headers are spread last and override the id.
      const options: RequestOptions = {
        silent: true,
        rawBody: JSON.stringify(withBackground(body)),
        headers: { ...requestIdOf(body, headers), ...headers },
      }
      return post('/agent/responses', {}, options)
    },
    // The path has no leading slash because createEventSource puts one after the base. stream is
    // set after the spread, so a caller cannot turn it off through the body.
    createResponseStream: (body: AgentResponseRequest, headers: Headers = {}): EventStream =>
      createEventSource(
        'agent/responses',
        {},
        {
          body: { ...withBackground(body), stream: true },
          headers: { ...EVENT_STREAM, ...requestIdOf(body, headers), ...headers },
        },
      ),
    /** Goes on with an answer after the last piece that arrived. */
    streamResponse: (id: string, startingAfter = 0): EventStream =>
      createEventSource(
        servicePath`agent/responses/${id}`,
        { stream: true, starting_after: startingAfter },
        { method: 'GET', headers: EVENT_STREAM },
      ),
    getResponse: (id: string) => get(servicePath`/agent/responses/${id}`, {}, SILENT),
    cancelResponse: (id: string) =>
      post(servicePath`/agent/responses/${id}/cancel`, {}, { silent: true, rawBody: '{}' }),
    deleteResponse: (id: string) => remove(servicePath`/agent/responses/${id}`, {}, SILENT),

    listSessions: (query?: Parameters) => get('/agent/sessions', query, SILENT),
    getSession: (id: string, query?: Parameters) => get(servicePath`/agent/sessions/${id}`, query, SILENT),
    deleteSession: (id: string, query?: Parameters) =>
      remove(servicePath`/agent/sessions/${id}`, query, SILENT),
    markSessionRead: (id: string, responseId: string) =>
      post(servicePath`/agent/sessions/${id}/read`, { through_response_id: responseId }, SILENT),
    markSessionsReadAll: (scope = 'all') => post('/agent/sessions/read-all', { scope }, SILENT),

    /** Loads a file that an answer names. Only the service itself is shown the token. */
    async fetchAgentFileContent(address: string): Promise<Blob> {
      // Blank input fails here, before a token is asked for.
      const given = address.trim()
      if (!given) throw new Error('empty agent file content url')
      // With a base ending in /api/v1, "/f/a" leads to /f/a at the origin, while "f/a" leads to
      // /api/v1/f/a.
      const absolute = isAbsolute(given)
        ? given
        : given.startsWith('/')
          ? new URL(given, ApiClient.baseUrl()).href
          : `${ApiClient.baseUrl()}/${given}`
      // Judged by the resolved address, so a relative one is measured by where it really leads.
      const headers = ApiClient.isOwnApiUrl(absolute)
        ? {
            Authorization: `Bearer ${await authSession.ensureFreshAccessToken()}`,
            ...ApiClient.buildCommonHeaders(),
          }
        : undefined
      // Cookies are left out, so the bearer is all that identifies the user. Errors reject the
      // promise here, and an HTTP error does so with its status in the message.
      const response = await environment.fetch(absolute, { headers, credentials: 'omit' })
      if (!response.ok) throw new Error(`agent file content ${response.status}`)
      return response.blob()
    },
  }
}
