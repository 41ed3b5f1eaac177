/** One question to AI search, and what its stream has told so far. */
import { onScopeDispose, ref } from 'vue'
import { isRecord } from '@common/checks'
import { ServiceCode } from '@common/service/answer'
import { DBUtil } from '@web/data'
import { useMemoPages } from '@web/lists'
import { ApiClient, eventTracker } from '@web/services'
import type { EventStream, SseMessage } from '@web/services/api/eventStream'
import { handleAiDisabledApiError } from '@web/shell/ai'

const EMOJI = /[\p{Emoji_Presentation}\p{Extended_Pictographic}]|\uFE0F/gu

function eventOf({ data }: SseMessage): Record<string, unknown> {
  try {
    const event: unknown = JSON.parse(data)
    return isRecord(event) ? event : {}
  } catch (error) {
    console.error('A message of AI search could not be read', error)
    return {}
  }
}

export function useAiSearch(question: string) {
  const status = ref<'searching' | 'finished' | 'failed'>('searching')
  const progressSteps = ref<string[]>([])
  let slugs: string[] = []
  let stream: EventStream | undefined

  const references = useMemoPages({
    async read(offset) {
      const memos = (await DBUtil.getSlugList(slugs)).filter((memo) => !memo.deleted_at_long)
      return { total: memos.length, memos: memos.slice(offset) }
    },
  })

  async function finish() {
    stream?.close()
    await references.loadMemos()
    status.value = references.hasFailed.value ? 'failed' : 'finished'
    eventTracker.track('search', { result_count: references.total.value, type: 'ai' })
  }

  function handleMessage(message: SseMessage) {
    if (stream?.readyState === 2) return
    const { type, content, stop } = eventOf(message)
    if (type === 'progress' && typeof content === 'string')
      progressSteps.value.push(content.replace(EMOJI, '').trim())
    if (type === 'reference' && Array.isArray(content))
      slugs = content.filter(isRecord).map(({ id }) => String(id))
    if (type === 'finish' || stop === true) void finish()
  }

  function ask() {
    status.value = 'searching'
    progressSteps.value = []
    slugs = []
    stream = ApiClient.createEventSource('search', { query: question })
    stream.onmessage = handleMessage
    stream.onerror = (failure) => {
      console.error('SSE Error:', failure)
      stream?.close()
      status.value = 'failed'
      if (failure.code === ServiceCode.aiDisabled) handleAiDisabledApiError()
    }
  }
  onScopeDispose(() => stream?.close())

  return { status, progressSteps, references, ask }
}
