/** The connection to a Notion workspace: not connected -> choosing a database -> chosen -> syncing. */
import { reactive } from 'vue'
import { useRouter } from 'vue-router'
import { messageBoxConfirm, snackbarService } from '@web/kit'
import { ApiClient, host, openLink } from '@web/services'
import { translate } from '@web/shell/i18n'

interface NotionUser {
  workspace_name?: string
  /** Of the last sync. */
  error?: string
}

/**
 * The id and the name may each come under either of two field names.
 */
interface NotionDatabase {
  id?: string
  database_id?: string
  name?: string
  database_name?: string
  enabled?: boolean
}

export const sayOfNotion = (key: string, values = {}) => translate(`pages.NotionSync.${key}`, values)

/** The pane shows these failures itself. */
const QUIETLY = { silent: true }

/**
 * All functions work on one reactive state. Loading starts at once and goes on step by step: the
 * user, then the chosen database, then the list of databases if none is chosen. It needs the
 * router by injection, so call it during setup.
 */
export function useNotionSync() {
  const router = useRouter()
  const state = reactive({
    notion_user: null as NotionUser | null,
    notion_database: null as NotionDatabase | null,
    notion_database_id: '',
    notion_databases: [] as NotionDatabase[],
    notion_user_loading: true,
    notion_databases_loading: false,
    database_setting: false,
    enable_loading: false,
    oauth_loading: false,
    selecting_database: false,
    configuration_error: '',
    database_error: '',
  })
  // Ends in undefined, so that callers can return it directly. An empty message gives way to a
  // general text.
  const failDatabase = ({ message }: { message: string }) =>
    void (state.database_error = message || sayOfNotion('database_error'))

  async function loadNotionUser() {
    Object.assign(state, { notion_user_loading: true, configuration_error: '' })
    // The query's state is renamed because `state` is the reactive object here. Both it and the
    // code leave the address while the rest of the query stays, so a later load asks for the user
    // instead of posting the code again.
    const { code, state: proof, ...query } = router.currentRoute.value.query
    // A code counts once.
    if (code) void router.replace({ query })
    const outcome = await (code
      ? ApiClient.post<NotionUser | null>(
          '/notion_sync/finish_oauth/',
          { code: String(code), state: String(proof ?? '') },
          QUIETLY,
        )
      : ApiClient.get<NotionUser | null>('/notion_sync/user/', {}, QUIETLY))
    state.notion_user_loading = false
    // On a failure the user known so far is kept, and no database is asked for.
    if (outcome.kind !== 'done')
      return void (state.configuration_error = outcome.message || sayOfNotion('configuration_error'))
    // A successful answer without data means that no workspace is connected.
    state.notion_user = outcome.data
      ? { workspace_name: outcome.data.workspace_name, error: outcome.data.error }
      : null
    if (state.notion_user) await loadNotionDatabase()
  }

  async function loadNotionDatabase() {
    const outcome = await ApiClient.get<NotionDatabase | null>('/notion_sync/database/', {}, QUIETLY)
    // A failure and an answer without a database both become null, which opens the selection on
    // the next line. Only the answer without one goes on to fetch the list.
    state.notion_database = (outcome.kind === 'done' && outcome.data) || null
    state.selecting_database = !state.notion_database
    if (outcome.kind !== 'done') failDatabase(outcome)
    else if (!state.notion_database) await loadNotionDatabases()
  }

  async function loadNotionDatabases() {
    Object.assign(state, { notion_databases_loading: true, database_error: '' })
    const outcome = await ApiClient.get<NotionDatabase[]>('/notion_sync/databases/', {}, QUIETLY)
    state.notion_databases_loading = false
    // A failure or an answer that is no array empties the list, and entries without an id are
    // dropped.
    state.notion_databases =
      outcome.kind === 'done' && Array.isArray(outcome.data) ? outcome.data.filter(({ id }) => id) : []
    if (outcome.kind !== 'done') failDatabase(outcome)
  }

  // The database in use stays set while another is being chosen, and its id is the preselection.
  function startSelectingDatabase() {
    state.selecting_database = true
    state.notion_database_id = state.notion_database?.id ?? state.notion_database?.database_id ?? ''
    void loadNotionDatabases()
  }

  // The chosen id is shown before the service answers and stays after a failure, so the user can
  // try again. The database itself changes, and the selection closes, only on success.
  async function setNotionDatabase(database_id: string) {
    Object.assign(state, { notion_database_id: database_id, database_setting: true, database_error: '' })
    const outcome = await ApiClient.post<NotionDatabase>('/notion_sync/database/', { database_id }, QUIETLY)
    state.database_setting = false
    if (outcome.kind !== 'done') return failDatabase(outcome)
    snackbarService.success(outcome.message)
    Object.assign(state, { notion_database: outcome.data, selecting_database: false })
  }

  // Runs without QUIETLY, since a failure here puts no message into the state.
  async function redirectToNotionOAuth() {
    state.oauth_loading = true
    const outcome = await ApiClient.get<{ url?: string } | null>('/notion_sync/oauth_url/')
    const url = outcome.kind === 'done' && outcome.data?.url
    // In a browser this page is left for Notion, so oauth_loading stays on until it is gone. On
    // the desktop, or for an address that isn't http, the page remains: the flag is cleared and
    // the link opened apart.
    if (url && host.kind !== 'desktop' && /^https?:/.test(url)) return location.replace(url)
    state.oauth_loading = false
    if (url) openLink(url)
  }

  // The service answers with the database record, which replaces the old one. A failure leaves the
  // old one in place.
  async function enable() {
    state.enable_loading = true
    const outcome = await ApiClient.post<NotionDatabase>('/notion_sync/enable/')
    state.enable_loading = false
    if (outcome.kind !== 'done') return
    snackbarService.success(outcome.message)
    state.notion_database = outcome.data
  }

  async function unauthorized() {
    const isAgreed = await messageBoxConfirm(sayOfNotion('dihqel'), {
      title: translate('app.update.tip'),
      type: 'danger',
      confirmButtonText: sayOfNotion('6yc2hc'),
    })
    // Without consent nothing is sent, and the null outcome ends the function on the next line.
    const outcome = isAgreed ? await ApiClient.post('/notion_sync/disable/') : null
    if (outcome?.kind !== 'done') return
    snackbarService.success(outcome.message)
    // Everything that belonged to the connection goes at once, so that connecting another
    // workspace doesn't begin with the old databases.
    Object.assign(state, {
      notion_user: null,
      notion_database: null,
      notion_database_id: '',
      notion_databases: [],
      selecting_database: false,
      database_error: '',
    })
  }

  void loadNotionUser()
  return {
    state,
    loadNotionUser,
    loadNotionDatabases,
    startSelectingDatabase,
    setNotionDatabase,
    redirectToNotionOAuth,
    enable,
    unauthorized,
  }
}
