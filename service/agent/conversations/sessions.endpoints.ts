/** The lists of conversations, their histories, and what of them has been read. Clients call them sessions. */
import { clamp } from '@common/numbers'
import { deleteObject } from '../../files/objects'
import type { AccountCall, Endpoints } from '../../http/routes'
import { framesOf } from '../../jobs/jobs'
import { isoTime } from '../agentState'
import { insightCardOf } from '../insightContext'
import { agentHandlers, refusals } from '../refusals'
import { shorten } from '../../words'
import { findConversation, jobsOfConversation, selectConversations, type Conversation } from './conversations'
import { picturePath } from './pictures'
import { findResponse, jobOfResponse, responseId, responseOf, stepsOf } from './responses'

const LARGEST_PAGE = 100
const LONGEST_PREVIEW = 80

/**
 * No wish gives 20, 0 gives 1 and 500 gives 100.
 */
const pageSize = (wanted: number | null) => clamp(wanted ?? 20, 1, LARGEST_PAGE)

/**
 * The response ids stay null where there is no such job. A last job of 12 with read_through at 9
 * is unread; a response that still runs is not in last_job and does not count yet.
 */
const sessionOf = (conversation: Conversation) => ({
  conversation_id: conversation.id,
  channel: conversation.channel,
  title: conversation.title,
  created_at: isoTime(conversation.created_at),
  updated_at: isoTime(conversation.updated_at),
  last_response_id: conversation.last_job && responseId(conversation.last_job),
  active_response_id: conversation.active_job && responseId(conversation.active_job),
  unread: (conversation.last_job ?? 0) > conversation.read_through,
  response_count: conversation.response_count,
})

function listSessions({ backend, fields, session }: AccountCall) {
  const limit = pageSize(fields.integer('page_size'))
  // Pages count from 1: page 3 of 20 skips 40 conversations, and page 0 or below is treated as the
  // first.
  const offset = Math.max((fields.integer('page') ?? 1) - 1, 0) * limit
  // The value is compared with the empty string as well as the channel, so an empty one lets every
  // channel through.
  const found = selectConversations(
    backend,
    session.account,
    `? IN ('', channel)`,
    [fields.text('channel')],
    { limit, offset },
  )
  return { sessions: found.map(sessionOf) }
}

function readHistory({ backend, fields, session: { account } }: AccountCall, conversation: Conversation) {
  const limit = pageSize(fields.integer('limit'))
  // One more than the page is asked for, to learn whether older ones exist. A cursor that is empty
  // or malformed gives 0, which is turned into undefined so that the default applies; 0 itself
  // would find nothing.
  const ids = jobsOfConversation(
    backend,
    conversation.id,
    jobOfResponse(fields.text('before')) || undefined,
    limit + 1,
  )
  // Cut first and reversed after, or the wrong end would be lost. With a limit of 2 and jobs 9, 7,
  // 4 and 2, the query gives 9, 7, 4, the page shows 7, 9, and the cursor is resp_7, below which
  // the next page begins.
  const turns = ids
    .slice(0, limit)
    .reverse()
    .map((id) => ({ job: findResponse(backend, account, id)!, frames: framesOf(backend, id) }))
  const hasMore = ids.length > limit
  const insightId = conversation.insight_id
  return {
    ...sessionOf(conversation),
    responses: turns.map(({ job, frames }) => responseOf(backend, job, frames)),
    messages: turns.flatMap(({ job, frames }) => stepsOf(job, frames)),
    // The card outlasts its insight, and then says that it is gone when it is opened.
    insight_card:
      insightId &&
      (insightCardOf(backend, account, insightId) ?? { insight_id: insightId, title: conversation.title }),
    pagination: { has_more_before: hasMore, before_cursor: hasMore ? responseId(turns[0]!.job.id) : '' },
  }
}

/**
 * Pictures, jobs and the conversation's row go in one write.
 */
function deleteConversation({ backend, session: { account } }: AccountCall, { id }: Conversation) {
  backend.database.write(() => {
    for (const job of jobsOfConversation(backend, id)) {
      // The ids of the pictures are read from the job's input, so this must happen before the job
      // is removed.
      const pictures = findResponse(backend, account, job)?.input.question?.pictures ?? []
      for (const picture of pictures) deleteObject(backend, picturePath(account, picture))
      backend.jobs.remove(job)
    }
    backend.database.run('DELETE FROM agent_conversations WHERE id = ?', id)
  })
  return null
}

/** What still runs has not been read, and what was read stays so. */
function markRead({ backend }: AccountCall, { id, last_job }: Conversation, through: number) {
  // With last_job 12 and read_through 9, a wish for 20 stores 12, and a wish for 5 leaves 9. A
  // malformed response id arrives as 0 and changes nothing.
  backend.database.run('UPDATE agent_conversations SET read_through = max(read_through, ?) WHERE id = ?', [
    Math.min(through, last_job ?? 0),
    id,
  ])
  return null
}

/**
 * Takes away link targets, unescaped asterisks and opening brackets, and list dashes at the start
 * of a line. Backslashes go in the second pass, because the first needs them to spare escaped
 * characters: *See* [note](x) \* becomes See note *.
 */
const withoutMarkdown = (text: string) =>
  text.replace(/\]\([^)]*\)|(?<!\\)[*[]|^- /gm, '').replace(/\\([^\w\s])/g, '$1')

function latestUnread({ backend, fields, session: { account } }: AccountCall) {
  // The default limit of 1 gives the unread conversation that changed last. An empty id excludes
  // none.
  const [conversation] = selectConversations(backend, account, 'id != ? AND last_job > read_through', [
    fields.text('exclude_conversation_id'),
  ])
  const job = conversation && findResponse(backend, account, conversation.last_job!)
  // If the last response failed or was canceled there is no preview at all; the next unread
  // conversation is not tried.
  if (!conversation || job?.status !== 'completed') return null
  // The first paragraph of the text after the last remark, since responseOf starts the text afresh
  // at each remark.
  const [beginning = ''] = responseOf(backend, job).output_text.split('\n\n')
  return {
    conversation_id: conversation.id,
    title: conversation.title,
    preview: shorten(withoutMarkdown(beginning), LONGEST_PREVIEW),
    completed_at: isoTime(job.ended_at!),
  }
}

/**
 * Looks the conversation up within the caller's account before the handler runs, so handlers need
 * not check whose it is. Another account's id is refused like an unknown one.
 */
const ofConversation =
  (handle: (call: AccountCall, conversation: Conversation) => unknown) => (call: AccountCall) => {
    const conversation = findConversation(call.backend, call.session.account, call.path.id!)
    return conversation ? handle(call, conversation) : refusals.noConversation
  }

export const agentSessionEndpoints: Endpoints = {
  account: {
    // The home page asks for these before anybody has set the agent up.
    ...agentHandlers(
      {
        'GET /api/v1/agent/sessions': listSessions,
        'GET /api/v1/agent/app/status': (call) => ({ latest_unread_response: latestUnread(call) }),
      },
      { beforeSetup: true },
    ),
    ...agentHandlers({
      'GET /api/v1/agent/sessions/:id': ofConversation(readHistory),
      'DELETE /api/v1/agent/sessions/:id': ofConversation(deleteConversation),
      'POST /api/v1/agent/sessions/:id/read': ofConversation((call, conversation) =>
        markRead(call, conversation, jobOfResponse(call.fields.text('through_response_id'))),
      ),
      'POST /api/v1/agent/sessions/read-all': (call) => {
        const { backend, session } = call
        // Conversations without an ended response have a null last_job, which fails the
        // comparison, so they are left out.
        const unread = selectConversations(backend, session.account, 'last_job > read_through', [], {
          limit: -1,
        })
        // markRead lowers Infinity to the last_job read just above, so an answer that ends later
        // stays unread.
        backend.database.write(() => unread.forEach((conversation) => markRead(call, conversation, Infinity)))
        return null
      },
    }),
  },
}
