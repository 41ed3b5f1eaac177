/** What the client and the agent's service tell each other. */

export type ResponseStatus = 'in_progress' | 'completed' | 'failed' | 'canceled'

/** What the agent is asked: a turn of the user, or a run of a scheduled task. */
export interface AgentResponseRequest {
  input?: string | { role: 'user'; content: InputPart[] }[]
  stream?: boolean
  /** The agent goes on working when nobody listens any more. True unless given. */
  background?: boolean
  metadata?: { client_message_id?: string; profile?: string }
  /** Without one the service begins a new conversation, about the insight if one is named. */
  conversation?: { id: string }
  insight_id?: string
  cron_execution_id?: string
}

export type InputPart = { type: 'input_text'; text: string } | { type: 'input_image'; file_id: string }

export interface OutputItem {
  id?: string
  type?: string
  role?: string
  text?: string
  content?: string | (string | { type?: string; text?: string } | null)[]
  /** Only what was said between two steps of work has one. */
  sequence_number?: number
}

export interface InputFile {
  type?: string
  file_id?: string
  content_url?: string
}

/** One answer of the agent, with the turn that asked for it. */
export interface AgentResponse {
  id?: string
  status?: ResponseStatus
  conversation?: { id?: string }
  /** The last frame of the stream that this state holds. */
  sequence_number?: number
  output_text?: string
  output?: OutputItem[]
  metadata?: { client_message_id?: string; channel?: string; input_hidden?: unknown }
  input_hidden?: unknown
  input_text?: string
  input_files?: InputFile[]
}

/** The data of one event of a response's stream. */
export interface AgentStreamFrame {
  /** In a stored frame the name of its event. "error" marks a failure. */
  type?: string
  sequence_number?: number
  response_id?: string
  conversation_id?: string
  delta?: string
  reasoning_delta?: string
  text?: string
  status?: ResponseStatus
  response?: AgentResponse
  /** `arguments`, `output` and `raw` come as objects or as their JSON. */
  item?: { id?: string; type?: string; name?: string; arguments?: unknown; output?: unknown }
  raw?: unknown
}

/** A conversation as it is listed. */
export interface AgentSession {
  conversation_id: string
  session_id?: string
  /** "api" for chats, "cron" for what a scheduled task began. */
  channel?: string
  title?: string
  created_at?: string
  updated_at?: string
  last_response_id?: string
  response_id?: string
  active_response_id?: string
  unread?: boolean
  response_count?: number | null
  responses_count?: number | null
  message_count?: number | null
  messages_count?: number | null
  last_message_at?: string
}

/** A conversation with one page of its history. */
export interface AgentSessionDetail {
  conversation_id?: string
  channel?: string
  /** Oldest first. */
  responses?: AgentResponse[]
  /** The stored frames of those responses. */
  messages?: AgentStreamFrame[]
  last_response_id?: string
  active_response_id?: string
  insight_card?: unknown
  pagination?: { before_cursor?: string; has_more_before?: boolean }
  /** The service answers with the list when it does not know the conversation. */
  sessions?: unknown
}

export interface AgentInitialization {
  /** "initializing" while the service prepares the agent. */
  status: string | null
  initialized: boolean
  can_initialize: boolean
  user_md_imported: boolean
  imported_memory_count: number
  initialized_at: string | null
}

export interface AgentSettings {
  agent_name: string
  memory_enabled: boolean
  coldstart_context_enabled: boolean
  sandbox_prefix: string
  model_variant: string
  effective_model: string
  reasoning_effort: string
  effective_reasoning_effort: string
}

export interface AgentLatestUnread {
  conversation_id: string
  preview?: string
  completed_at?: string
  updated_at?: string
}

export interface AgentAppStatus {
  latest_unread_response?: AgentLatestUnread | null
  latest_unread?: AgentLatestUnread | null
}
