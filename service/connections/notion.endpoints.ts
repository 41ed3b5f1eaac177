/** The connection to Notion. This service can't reach it: only where a test plays Notion does anybody get connected. */
import serviceTexts from '@common/texts/connectionsService'
import { confirm, refuse } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { randomText } from '../random'
import { isPlayed } from '../simulation/outside'
import { readDocument, writeDocument } from '../storage/documents'
import { putTicket, takeTicket } from '../storage/tickets'
import type { NotionWorkspace } from './notion.party'

const { texts } = serviceTexts

/**
 * Half an hour, 1800 seconds, in which the user can go through the consent and come back with the
 * state.
 */
const STATE_SECONDS = 30 * 60

/**
 * `chosen` is missing until the user picks a database. It is a copy of that entry of `databases`,
 * with the switch added.
 */
interface Connection extends NotionWorkspace {
  chosen?: { id: string; name: string; enabled: boolean }
}

/**
 * Null stands both for a user who never connected and for one who disconnected, since `disable`
 * stores a null.
 */
const connectionOf = ({ backend, session }: AccountCall) =>
  readDocument<Connection | null>(backend, session.account, 'notion')?.value ?? null

const store = ({ backend, session }: AccountCall, connection: Connection | null) =>
  writeDocument(backend, session.account, 'notion', connection)

function notionUser(call: AccountCall) {
  const { account } = call.session
  const connection = connectionOf(call)
  return connection && { id: account, user_id: account, workspace_name: connection.workspace_name, error: '' }
}

/**
 * Serves both the choice of a database and the switch. The id must be among the databases of the
 * stored workspace, so without a connection, or without an earlier choice to enable, it ends in
 * the same refusal.
 */
function choose(call: AccountCall, id: string | undefined, enables: boolean) {
  const connection = connectionOf(call)
  const database = connection?.databases.find((candidate) => candidate.id === id)
  if (!connection || !database) return refuse(texts.notFound[call.language])
  // A choice keeps the switch as it was: with A enabled, choosing B gives B with `enabled: true`,
  // while a first choice gives `false` until `enable` is called.
  const chosen = { ...database, enabled: enables || !!connection.chosen?.enabled }
  store(call, { ...connection, chosen })
  return confirm(texts.saved[call.language], chosen)
}

export const notionEndpoints: Endpoints = {
  account: {
    'GET /api/v1/notion_sync/user': notionUser,

    'GET /api/v1/notion_sync/oauth_url': ({ backend, session: { account }, language }) => {
      if (!isPlayed(backend, 'notion')) return refuse(texts.noNotion[language])
      const state = randomText(backend, 18)
      // The ticket carries the account, so that `finish_oauth` can tell whether the state was
      // given to the same user who brings it back.
      putTicket(backend, 'notion-state', state, account, STATE_SECONDS, account)
      return { url: `https://notion.example/authorize?state=${state}` }
    },

    'POST /api/v1/notion_sync/finish_oauth': (call) => {
      const { backend, fields, session, language } = call
      // A state of another account, or an unknown one, ends it here: the code is then not even
      // looked up.
      const isOwn = takeTicket(backend, 'notion-state', fields.text('state')) === session.account
      const workspace = isOwn && takeTicket<NotionWorkspace>(backend, 'notion-code', fields.text('code'))
      if (!workspace) return refuse(texts.badRequest[language])
      // A workspace comes without `chosen`, so connecting again drops the earlier choice and its
      // switch.
      store(call, workspace)
      return notionUser(call)
    },

    'GET /api/v1/notion_sync/databases': (call) => connectionOf(call)?.databases ?? [],
    'GET /api/v1/notion_sync/database': (call) => connectionOf(call)?.chosen ?? null,
    'POST /api/v1/notion_sync/database': (call) => choose(call, call.fields.text('database_id'), false),
    'POST /api/v1/notion_sync/enable': (call) => choose(call, connectionOf(call)?.chosen?.id, true),
    'POST /api/v1/notion_sync/disable': (call) => {
      // This forgets the workspace along with the choice, so the user has to go through the
      // consent again before `enable` can work.
      store(call, null)
      return confirm(texts.saved[call.language])
    },
  },
}
