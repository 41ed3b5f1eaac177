/** Keeps the list of steps of an answer as the agent takes them. */
import { isRecord } from '@common/checks'
import { parsed } from '../protocol/loose'
import type { AgentActivity, AgentMessage } from './message'

/**
 * The order matters: if several of these fields hold lists, the first name here decides the count.
 */
const RESULT_FIELDS = ['memos', 'results', 'items', 'notes', 'data']
const DEEPEST_RESULTS = 4

/**
 * The number is the length of the list before the step is added, so it must be read before the
 * push. The third step of answer r1, a tool, becomes 'tool-r1-2'.
 */
const nextId = (kind: AgentActivity['kind'], { responseId, id, activities }: AgentMessage) =>
  `${kind}-${responseId || id}-${activities.length}`

const lastReasoning = ({ activities }: AgentMessage) =>
  activities.findLast(({ kind }) => kind === 'reasoning')

export function ensureReasoningActivity(
  message: AgentMessage,
  status: AgentActivity['status'] = 'in_progress',
): void {
  // New thinking after a finished step begins a new one. While the last step is open, further
  // calls leave it as it is or give it the status asked for.
  const last = lastReasoning(message)
  if (!last || (status === 'in_progress' && last.status !== status))
    message.activities.push({
      id: nextId('reasoning', message),
      kind: 'reasoning',
      name: '',
      status,
      resultCount: 0,
    })
  else last.status = status
}

export function completeReasoningActivity(message: AgentMessage): void {
  const last = lastReasoning(message)
  if (last?.status === 'in_progress') last.status = 'completed'
}

/** The first tool always follows a step of thinking, whether or not the service told of one. */
export function closeReasoningBeforeTool(message: AgentMessage): void {
  if (lastReasoning(message)) completeReasoningActivity(message)
  else ensureReasoningActivity(message, 'completed')
}

export function finishActivities({ activities }: AgentMessage, status = 'completed'): void {
  // A failed answer closes its open steps as completed too; just a canceled one marks them
  // canceled. Steps that ended earlier keep their status.
  for (const activity of activities)
    if (activity.status === 'in_progress') activity.status = status === 'canceled' ? 'canceled' : 'completed'
}

export function upsertToolActivity(message: AgentMessage, call: Partial<Omit<AgentActivity, 'kind'>>): void {
  const { name = '', status, resultCount = 0, args } = call
  // A call without an id gets a fresh one, so it adds a step and never updates an earlier one.
  const id = call.id || nextId('tool', message)
  const known = message.activities.find((activity) => activity.kind === 'tool' && activity.id === id)
  if (!known)
    return void message.activities.push({
      id,
      kind: 'tool',
      name,
      status: status ?? 'in_progress',
      resultCount,
      args,
    })
  // Later frames often say less than earlier ones, so an empty name, a zero count or missing
  // arguments do not erase what is known.
  known.name = name || known.name
  known.status = status ?? known.status
  known.resultCount = resultCount || known.resultCount
  known.args = args ?? known.args
}

/** How many things a tool found: the length of the first list in its output. */
export function toolResultCount(output: unknown, depth = 0): number {
  const value = parsed(output)
  if (Array.isArray(value)) return value.length
  // Lists are counted before this check, so one at the deepest level still counts, but an object
  // there is not opened.
  if (!isRecord(value) || depth >= DEEPEST_RESULTS) return 0
  const fields = RESULT_FIELDS.map((name) => value[name])
  const nested = () => fields.map((field) => toolResultCount(field, depth + 1)).find(Boolean)
  // A list on this level wins even when empty: { memos: [], data: { items: [1] } } gives 0.
  // Without one, { data: { items: [1, 2] } } gives 2, as nested zeros are passed over.
  return fields.find(Array.isArray)?.length ?? nested() ?? 0
}
