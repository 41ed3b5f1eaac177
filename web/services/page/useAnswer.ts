import { shallowReactive } from 'vue'
import type { Outcome } from '../api/outcome'
import { newestWins } from '../timers'

export type AnswerState = 'idle' | 'loading' | 'done' | 'failed'

/** What a view asks of a service. A late answer is dropped, and a failure leaves what is shown. */
export function useAnswer<Data>(ask: () => Promise<Outcome<Data>>) {
  const beginNewest = newestWins()
  const answer = shallowReactive({
    data: undefined as Data | undefined,
    status: 'idle' as AnswerState,
    async load() {
      const isNewest = beginNewest()
      answer.status = 'loading'
      const outcome = await ask()
      if (!isNewest()) return
      if (outcome.kind === 'done') answer.data = outcome.data
      answer.status = outcome.kind === 'done' ? 'done' : 'failed'
    },
    clear() {
      beginNewest()
      answer.data = undefined
      answer.status = 'idle'
    },
  })
  return answer
}
