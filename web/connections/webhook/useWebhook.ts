/*
 * Holds the user's webhook address, fetched at the start and replaced on reset. Both requests go
 * through take, where an answer overtaken by a newer request is dropped.
 */
import { ref } from 'vue'
import { ApiClient, newestWins, type Outcome } from '@web/services'
import { publicAddress } from '../shared'

type Answer = Promise<Outcome<{ incoming_webhook?: string } | null>>

/** The address at which other programs write memos for this user. Empty until it is known. */
export function useWebhook() {
  const apiUrl = ref('')
  const hasFailed = ref(false)
  const beginNewest = newestWins()

  async function take(answer: Answer): Promise<boolean> {
    const isNewest = beginNewest()
    hasFailed.value = false
    const outcome = await answer
    const tail = outcome.kind === 'done' && outcome.data?.incoming_webhook
    if (!isNewest()) return false
    if (tail) apiUrl.value = `${publicAddress()}/iwh${tail}`
    // A failed reset keeps the address shown before and isn't flagged here; only the returned
    // false tells of it.
    hasFailed.value = !apiUrl.value
    return !!tail
  }

  const load = () => take(ApiClient.get('/incoming_webhook', {}, { silent: 'failures' }))
  void load()
  return { apiUrl, hasFailed, load, reset: () => take(ApiClient.post('/incoming_webhook/reset')) }
}
