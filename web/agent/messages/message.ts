import type { ResponseStatus } from '../protocol/records'
import type { QuoteRecord } from '../store/quotes'

/** One step of the agent's work on an answer. */
export interface AgentActivity {
  id: string
  kind: 'reasoning' | 'tool'
  name: string
  status: 'in_progress' | 'completed' | 'canceled'
  resultCount: number
  args?: Record<string, unknown>
}

/** What the agent said between its steps, before the answer itself. */
export interface InterimState {
  /** Each ends in a line break. */
  interimSegments: string[]
  /** The segments in one piece. The text of the message always begins with it. */
  interimText: string
  /** For each segment, before which activity it was said. */
  interimActivityMarks: number[]
  /** How many of the segments the service has confirmed. */
  interimDoneCount: number
  interimSegmentIds: string[]
}

/** A turn of the user, or an answer of the agent. */
export interface AgentMessage extends InterimState {
  id: string
  role: 'user' | 'assistant'
  text: string
  status: ResponseStatus
  /** Empty on a turn that the service has not taken yet. */
  responseId: string
  /** It came while its conversation was on screen. */
  animateEntry?: boolean

  activities: AgentActivity[]
  /** The segments are those of the stored response, not those that were streamed. */
  outputRestored?: boolean

  clientMessageId?: string
  quoteRecord?: QuoteRecord | null
  /** The pictures of a turn from the history. */
  files?: { fileId: string; contentUrl: string }[]
  /** The picture of a turn that was sent from here. */
  fileId?: string
  fileName?: string
  imagePreviewUrl?: string
}

export const createMessage = (
  fields: Pick<AgentMessage, 'id' | 'role'> & Partial<AgentMessage>,
): AgentMessage => ({
  text: '',
  status: 'completed',
  responseId: '',
  activities: [],
  interimSegments: [],
  interimText: '',
  interimActivityMarks: [],
  interimDoneCount: 0,
  interimSegmentIds: [],
  ...fields,
})
