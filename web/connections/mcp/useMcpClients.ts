/** The programs that the user has authorised. The list follows what happens in the browser meanwhile. */
import { computed, onScopeDispose, ref } from 'vue'
import type { McpOAuthClient } from '@common/service/connections'
import { snackbarService } from '@web/kit'
import { ApiClient, newestWins, servicePath } from '@web/services'
import { say } from '../shared'
import { groupClients } from './catalogue'

const CLIENT_NOT_FOUND = -1

export function useMcpClients() {
  const clients = ref<McpOAuthClient[]>([])
  /** What the service says about connecting programs to it. */
  const notice = ref('')
  // Turns true with the first answer that counts, also a failed one, and stays so.
  const isAnswered = ref(false)
  const hasFailed = ref(false)
  // Shared by load and revoke, so that a list asked for before a revocation can't bring the
  // revoked client back.
  const beginNewest = newestWins()

  async function load() {
    // The visibilitychange event also comes when the page is hidden, and nothing is fetched then.
    // Only the first answer is fetched for a hidden page too.
    if (document.hidden && isAnswered.value) return
    const isNewest = beginNewest()
    const outcome = await ApiClient.get<{ clients?: McpOAuthClient[]; notice?: string } | null>(
      '/oauth/clients',
      {},
      { silent: true },
    )
    if (!isNewest()) return
    isAnswered.value = true
    // A failed load changes this flag alone: the clients and the notice of the last good answer
    // stay.
    hasFailed.value = outcome.kind !== 'done'
    if (outcome.kind !== 'done') return console.error('Failed to load mcp clients:', outcome.message)
    clients.value = Array.isArray(outcome.data?.clients) ? outcome.data.clients : []
    notice.value = outcome.data?.notice ?? ''
  }

  async function revoke({ client_id }: McpOAuthClient): Promise<boolean> {
    const outcome = await ApiClient.delete(servicePath`/oauth/clients/${client_id}`, {}, { silent: true })
    // A client that the service no longer knows counts as revoked, since the wished state is
    // reached.
    const isGone =
      outcome.kind === 'done' || (outcome.kind === 'refused' && outcome.code === CLIENT_NOT_FOUND)
    if (!isGone) console.error('Failed to revoke mcp client:', outcome.message)
    else {
      // A list that is on its way still holds it.
      beginNewest()
      clients.value = clients.value.filter((client) => client.client_id !== client_id)
    }
    return isGone
  }

  // Calls are chained here, so a second one starts only after the first has reported its result.
  let queue = Promise.resolve()
  function disconnectClients(chosen: readonly McpOAuthClient[]) {
    queue = queue.then(async () => {
      let areAllGone = true
      // The await stands first: with the operands the other way round, one failure would skip the
      // clients after it.
      for (const client of chosen) areAllGone = (await revoke(client)) && areAllGone
      if (areAllGone) snackbarService.success(say('disconnected'))
      else snackbarService.error(say('disconnectFailed'))
    })
  }

  // The controller itself serves as the listener options, because it has the `signal` property
  // that addEventListener reads. One abort then removes both listeners.
  const listening = new AbortController()
  window.addEventListener('focus', load, listening)
  document.addEventListener('visibilitychange', load, listening)
  onScopeDispose(() => listening.abort())
  void load()

  return {
    connectedApps: computed(() => groupClients(clients.value)),
    notice,
    isAnswered,
    hasFailed,
    load,
    disconnectClients,
  }
}
