/*
 * Questions, answers, conversations and files of the agent all travel through the shared web
 * services. A question goes out as a plain request or as an event stream, and both ways use the
 * same helpers for the background flag and the request id. After that an answer is read, streamed
 * further or cancelled by its id. Nothing is remembered between calls: ids and stream positions
 * belong to the caller.
 */
import type { Parameters } from '@common/service/signature'
import { ApiClient, authSession, environment, type EventStream, isAbsolute, servicePath } from '@web/services'
import type { AgentResponse, AgentResponseRequest, AgentSession, AgentSessionDetail } from './records'

/**
 * Hides the global Headers class in this module. A plain object is needed, because headers are
 * merged by spreading.
 */
type Headers = Record<string, string>

const SILENT = { silent: true }
/** The paths below "/agent/responses" answer the response itself. */
const BARE = { silent: true, isBare: true }

/** Adds the id by which the service knows a question that is asked twice. */
function withRequestId({ metadata }: AgentResponseRequest, headers: Headers): Headers {
  const id = metadata?.client_message_id
  // The caller's headers are spread last and so win over the id from the metadata, provided the
  // name is spelled the same way.
  return id ? { 'X-Client-Request-Id': id, ...headers } : headers
}

/**
 * Works on a copy. Only a missing background becomes true; an explicit false stays.
 */
const withBackground = (body: AgentResponseRequest) => ({ ...body, background: body.background ?? true })

/** The agent's answers, the conversations they belong to, and their files. */
export const agentResponsesApi = {
  // The file is named by the argument, else by its own name if it is a File, else "image.jpg". An
  // empty name counts as missing.
  uploadAgentFile: (file: Blob, name?: string) =>
    ApiClient.post<{ file_id?: string } | null>(
      '/agent/files',
      {},
      {
        silent: 'failures',
        file: { content: file, name: name || (file as Partial<File>).name || 'image.jpg' },
      },
    ),

  createResponse: (body: AgentResponseRequest, headers: Headers = {}) =>
    ApiClient.post<AgentResponse>(
      '/agent/responses',
      {},
      { ...BARE, rawBody: JSON.stringify(withBackground(body)), headers: withRequestId(body, headers) },
    ),
  // stream is set after the spread, so it is true whatever the body says.
  createResponseStream: (body: AgentResponseRequest, headers: Headers = {}): EventStream =>
    ApiClient.createEventSource(
      'agent/responses',
      {},
      { body: { ...withBackground(body), stream: true }, headers: withRequestId(body, headers) },
    ),
  /** Goes on with an answer after the last piece that arrived. */
  streamResponse: (id: string, startingAfter = 0): EventStream =>
    ApiClient.createEventSource(
      servicePath`agent/responses/${id}`,
      { stream: true, starting_after: startingAfter },
      { method: 'GET' },
    ),
  getResponse: (id: string) => ApiClient.get<AgentResponse>(servicePath`/agent/responses/${id}`, {}, BARE),
  cancelResponse: (id: string) =>
    ApiClient.post<AgentResponse>(servicePath`/agent/responses/${id}/cancel`, {}, { ...BARE, rawBody: '{}' }),

  // The list may hold null entries, which callers have to skip.
  listSessions: (query?: Parameters) =>
    ApiClient.get<{ sessions?: (AgentSession | null)[] }>('/agent/sessions', query, SILENT),
  getSession: (id: string, query?: Parameters) =>
    ApiClient.get<AgentSessionDetail>(servicePath`/agent/sessions/${id}`, query, SILENT),
  deleteSession: (id: string) => ApiClient.delete(servicePath`/agent/sessions/${id}`, {}, SILENT),
  markSessionRead: (id: string, responseId: string) =>
    ApiClient.post(servicePath`/agent/sessions/${id}/read`, { through_response_id: responseId }, SILENT),
  markSessionsReadAll: (scope = 'all') => ApiClient.post('/agent/sessions/read-all', { scope }, SILENT),

  /** Loads a file that an answer names. Only the service itself is shown the token. */
  async fetchAgentFileContent(address: string): Promise<Blob> {
    const given = address.trim()
    // An empty address would otherwise become the base address with a slash, and be requested.
    if (!given) throw new Error('empty agent file content url')
    // With a base that ends in /api/v1, "/files/1" keeps its own path while "files/1" becomes
    // /api/v1/files/1.
    const absolute = isAbsolute(given)
      ? given
      : given.startsWith('/')
        ? new URL(given, ApiClient.baseUrl()).href
        : `${ApiClient.baseUrl()}/${given}`
    // Judged on the finished address, after relative ones are resolved. For other hosts no token
    // is even asked for.
    const headers = ApiClient.isOwnApiUrl(absolute)
      ? {
          Authorization: `Bearer ${await authSession.ensureFreshAccessToken()}`,
          ...ApiClient.buildCommonHeaders(),
        }
      : undefined
    // No cookies go along, not even to the service itself; the header alone carries the user's
    // rights.
    const response = await environment.fetch(absolute, { headers, credentials: 'omit' })
    // fetch also resolves for a status such as 404, and without this check the error page would be
    // returned as the file.
    if (!response.ok) throw new Error(`agent file content ${response.status}`)
    return response.blob()
  },
}
