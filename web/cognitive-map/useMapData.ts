/** Fetches the map, follows its computation and asks for a new one. */
import { onScopeDispose, ref, shallowRef } from 'vue'
import { RUNNING_STATUSES, type CognitiveMapResult } from '@common/service/cognitiveMap'
import { messageBoxAlert, messageBoxConfirm } from '@web/kit'
import { ApiClient, createPoller, type Outcome } from '@web/services'
import { ensureAiAgreement } from '@web/shell/ai'
import { buildMapModel, type CognitiveMapModel } from './mapModel'
import { useMapTexts } from './texts'

const POLL_MS = 3000
/**
 * Reasons that are shown as one translated sentence instead of as the bare code.
 */
const LOW_DATA_ERROR_CODES = ['total_lt_30', 'valid_lt_30', 'embedding_lt_30']

/**
 * `refreshContour` starts the poller, whose answers go through `routeContourResponse` to set the
 * phase; asking for a computation ends in the same loop.
 */
export function useMapData() {
  const say = useMapTexts()
  const sheetPhase = ref<'loading' | 'generating' | 'empty' | 'skipped' | 'failed' | 'ready'>('loading')
  // Shallow, so a new map has to replace the whole model; changes inside it are not noticed.
  const mapModel = shallowRef<CognitiveMapModel>()
  const canUpdate = ref(false)
  const loadError = ref('')
  const poller = createPoller({
    intervalMs: POLL_MS,
    ask: () => ApiClient.get<CognitiveMapResult | null>('/contour', {}, { silent: true }),
    take: routeContourResponse,
  })
  // Set when the scope ends, for requests that are still on their way then.
  let isStopped = false

  // A map loaded earlier stays in `mapModel`; just the phase and the message change.
  function fail(message: string) {
    sheetPhase.value = 'failed'
    loadError.value = message || say('request_failed')
  }

  function routeContourResponse(outcome: Outcome<CognitiveMapResult | null>) {
    // A missing body becomes an empty result, which has neither status nor points and so ends as
    // "empty".
    const result = outcome.kind === 'done' ? (outcome.data ?? {}) : {}
    // Returning before `stop` is what keeps the polling alive while the computation runs.
    if (RUNNING_STATUSES.some((status) => status === result.status))
      return void (sheetPhase.value = 'generating')
    // Every other answer is final, a failed request included, so polling ends until the next
    // `refreshContour`.
    poller.stop()
    if (outcome.kind !== 'done') return fail(outcome.message)
    canUpdate.value = Boolean(result.can_update)
    const reason = result.skipped_reason || result.error_message || ''
    // An unknown reason is shown as it came. It is set for "skipped" and "empty" too, not just for
    // failures.
    loadError.value = LOW_DATA_ERROR_CODES.includes(reason) ? say('not_enough_records') : reason
    if (result.status === 'failed') return fail(loadError.value)
    if (result.status === 'skipped') sheetPhase.value = 'skipped'
    else if (result.status === 'none' || !result.points?.length) sheetPhase.value = 'empty'
    else {
      // The model is set before the phase, so whoever reacts to "ready" finds it in place.
      mapModel.value = buildMapModel(result)
      sheetPhase.value = 'ready'
    }
  }

  function refreshContour() {
    loadError.value = ''
    sheetPhase.value = 'loading'
    poller.start()
  }

  // Without the agreement nothing is sent and the phase stays as it is.
  async function onClickContourCompute() {
    if (!(await ensureAiAgreement())) return
    loadError.value = ''
    const outcome = await ApiClient.post('/contour/compute', { force: false }, { silent: true })
    // The sheet may have closed during the request; going on would start a poller that nobody
    // stops.
    if (isStopped) return
    // If the request fails while a map is on show, the map stays and only the message appears; in
    // other phases the whole sheet turns to "failed".
    if (outcome.kind === 'done') refreshContour()
    else if (sheetPhase.value === 'ready') loadError.value = outcome.message || say('request_failed')
    else fail(outcome.message)
  }

  // `canUpdate` comes from the last final answer. While it is false the user gets a notice and no
  // request is made.
  async function confirmContourCompute() {
    if (!canUpdate.value) {
      await messageBoxAlert(say('update_unavailable'), {
        title: say('update_now'),
        type: 'info',
        confirmButtonText: say('acknowledge'),
        theme: 'dark',
      })
      return
    }
    const isWanted = await messageBoxConfirm(say('regenerate_confirm_message'), {
      title: say('regenerate_confirm_title'),
      confirmButtonText: say('regenerate_confirm_confirm'),
      cancelButtonText: say('regenerate_confirm_cancel'),
      type: 'warning',
      theme: 'dark',
    })
    if (isWanted) await onClickContourCompute()
  }

  onScopeDispose(() => {
    isStopped = true
    poller.stop()
  })

  return {
    sheetPhase,
    mapModel,
    canUpdate,
    loadError,
    refreshContour,
    onClickContourCompute,
    confirmContourCompute,
    fail,
  }
}
