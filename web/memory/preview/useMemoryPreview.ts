import { computed, onScopeDispose, reactive, watch } from 'vue'
import { isRecord, isText, parseJson } from '@common/checks'
import type { InsightStreamChunk } from '@common/insight/records'
import type { MemoryColdstartStatus } from '@common/memory'
import { ApiClient, type EventStream } from '@web/services'
import { translate } from '@web/shell/i18n'
import { asJson, storedValue, useRootStore } from '@web/store'

/** What a stream reports when it merely ends. */
const CLOSED_EARLY = 'SSE stream closed before a terminal event'
/** With the memory, and without. */
const SIDES = ['A', 'B'] as const

type Side = (typeof SIDES)[number]
export type PreviewAnswers = Record<Side, { text: string; error: string; isDone: boolean }>

/** The two answers, for one attempt and its questions. */
type MemoryPreviewRecord = Record<string, unknown> & { sig: string }
const isPreviewRecord = (value: unknown): value is MemoryPreviewRecord => isRecord(value) && isText(value.sig)

const noAnswer = () => ({ text: '', error: '', isDone: false })
const textOf = (value: unknown) => (isText(value) ? value : '')

/** Has the first question of a finished memory answered twice, as soon as there is one, and keeps the answers. */
export function useMemoryPreview(finished: () => MemoryColdstartStatus | null) {
  const kept = storedValue(
    `kovra_memory_preview_chat_${useRootStore().me?.id ?? 'anon'}`,
    asJson<MemoryPreviewRecord | null>(isPreviewRecord, () => null),
  )
  const questions = computed(() => {
    const list = finished()?.questions
    return Array.isArray(list) ? list : []
  })
  const question = computed(() => textOf(questions.value[0]))
  const signature = computed(() =>
    question.value ? `${finished()?.attempt_id ?? ''}|${JSON.stringify(questions.value)}` : '',
  )
  const answers = reactive<PreviewAnswers>({ A: noAnswer(), B: noAnswer() })
  let streams: EventStream[] = []

  function keepWhenDone() {
    const { A, B } = answers
    if (!A.isDone || !B.isDone) return
    const texts = { answerA: A.text, answerB: B.text, errorA: A.error, errorB: B.error }
    kept.write({ v: 1, sig: signature.value, ...texts, doneA: true, doneB: true })
  }

  function ask(side: Side): EventStream {
    const stream = ApiClient.createEventSource('memories/chat', {
      question: question.value,
      with_memory_docs: side === 'A',
    })
    function end(error = '') {
      stream.close()
      Object.assign(answers[side], { error, isDone: true })
      keepWhenDone()
    }
    stream.onmessage = ({ data }) => {
      if (data === '[DONE]') return end()
      answers[side].text += textOf(
        (parseJson(data) as InsightStreamChunk | undefined)?.choices?.[0]?.delta?.content,
      )
    }
    stream.onerror = ({ message, msg }) =>
      end(
        message === CLOSED_EARLY ? '' : message || textOf(msg) || translate('sheetPages.memory.streamError'),
      )
    return stream
  }

  const stopMemoryChatStreams = () => streams.splice(0).forEach((stream) => stream.close())
  onScopeDispose(stopMemoryChatStreams)

  watch(
    signature,
    (sig) => {
      stopMemoryChatStreams()
      const record = kept.read()
      const isKept = record?.sig === sig && record.doneA === true && record.doneB === true
      for (const side of SIDES)
        answers[side] = isKept
          ? { text: textOf(record[`answer${side}`]), error: textOf(record[`error${side}`]), isDone: true }
          : noAnswer()
      if (sig && !isKept) streams = SIDES.map(ask)
    },
    { immediate: true },
  )

  return { question, answers, forget: kept.remove }
}
