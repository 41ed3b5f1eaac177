import { defineStore } from 'pinia'
import { computed, reactive, toRefs } from 'vue'
import { snackbarService } from '@web/kit'
import { ApiClient, createPoller, newestWins } from '@web/services'

interface Binding {
  union_id_exists?: boolean
  oa_open_id_exists?: boolean
}

const POLL_MS = 5000
const CODE_LASTS_MS = 180_000

const beginning = () => ({
  /** Whether the service has told yet. */
  isKnown: false,
  wechat_union: false,
  wechat_offical_account: false,
  /** What the code to scan holds, for as long as the poll waits for the scan. */
  qrcode: '',
  /** Why there is no code. */
  refusal: '',
  /** The service has refused; after any other failure it may be asked again. */
  isUnavailable: false,
  isDialogShown: false,
})

/** Whether WeChat is bound to the account, and the wait for the scan that binds it. */
export const useThirdPartyStore = defineStore('thirdParty', () => {
  const state = reactive(beginning())
  const isWechatBound = computed(() => state.wechat_union || state.wechat_offical_account)
  const beginNewest = newestWins()
  let limit: ReturnType<typeof setTimeout> | undefined

  function keep(binding: Binding | null) {
    state.isKnown = true
    state.wechat_union = Boolean(binding?.union_id_exists)
    state.wechat_offical_account = Boolean(binding?.oa_open_id_exists)
  }

  async function getWechatAccount() {
    const outcome = await ApiClient.get<Binding | null>('/wechat_account/', {}, { silent: true })
    if (outcome.kind === 'done') keep(outcome.data)
  }

  const poller = createPoller({
    intervalMs: POLL_MS,
    ask: getWechatAccount,
    take: () => isWechatBound.value && stopBinding(),
  })

  function stopBinding() {
    beginNewest()
    poller.stop()
    clearTimeout(limit)
    Object.assign(state, { qrcode: '', isDialogShown: false })
  }

  /** Asks for a code and waits for its scan. False when there is none, or nobody wants it any more. */
  async function getWechatAccountInterval(): Promise<boolean> {
    stopBinding()
    Object.assign(state, { refusal: '', isUnavailable: false })
    const isNewest = beginNewest()
    const outcome = await ApiClient.post<{ bind_qrcode_url: string }>(
      '/wechat_account/generate_oa_bind_qrcode/',
      {},
      { silent: true },
    )
    if (!isNewest()) return false
    if (outcome.kind !== 'done') {
      Object.assign(state, { refusal: outcome.message, isUnavailable: outcome.kind === 'refused' })
      return false
    }
    state.qrcode = outcome.data.bind_qrcode_url
    poller.start({ waitsFirst: true })
    limit = setTimeout(stopBinding, CODE_LASTS_MS)
    return true
  }

  return {
    ...toRefs(state),
    isWechatBound,
    getWechatAccount,
    getWechatAccountInterval,
    stopBinding,
    /** Shows the code in the view's `BindWxDialog`, or says why there is none. */
    async bindWechat() {
      if (await getWechatAccountInterval()) state.isDialogShown = true
      else if (state.refusal) snackbarService.error(state.refusal)
    },
    async unbindWx() {
      const outcome = await ApiClient.delete('/wechat_account/')
      if (outcome.kind !== 'done') return
      keep(null)
      if (outcome.message) snackbarService.success(outcome.message)
    },
    $reset() {
      stopBinding()
      Object.assign(state, beginning())
    },
  }
})
