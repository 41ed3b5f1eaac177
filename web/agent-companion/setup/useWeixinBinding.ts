/**
 * The agent's link to WeChat, and the login by QR code that makes it. The service moves the login on:
 *
 *     pending -> scanned -> (need_verifycode ->) confirmed        pending -> expired | failed
 *
 * Whatever ends a login begins a new generation, and answers of an earlier one are dropped.
 */
import { onScopeDispose, reactive, ref } from 'vue'
import { isRecord } from '@common/checks'
import { AGENT_ERROR_INIT_REQUIRED, agentErrorCode, messageOf } from '@web/agent'
import { createPoller, type Failed, type Outcome, type Refused } from '@web/services'
import { translate } from '@web/shell/i18n'
import { warn } from '../feedback'
import { weixinApi, type AgentWeixinLoginState } from './weixinApi'

const LOGIN_POLL_INTERVAL_MS = 2500
const UNBIND_PAUSE_MS = 500
const UNBIND_WARNING_MS = 3000

/**
 * A function, so that each reset gets fresh values. They are assigned onto the one reactive
 * object, which stays the same for whoever holds it.
 */
const noLogin = () => ({
  sessionKey: '',
  status: 'pending',
  isStarting: false,
  qrcodeImage: '',
  qrcodeRaw: '',
  qrcodeExpiresAt: '',
  /** Why the code was replaced; the end of a text's key. */
  qrcodeNotice: '' as '' | 'qrcodeRefreshed' | 'verifyCodeBlockedRefreshed' | 'verifyCodeBlockedRetrying',
  verifyCodeError: '',
  verifyCodeSubmitting: false,
  /** What went wrong. It takes the place of the status. */
  message: '',
})
export type WeixinLogin = ReturnType<typeof noLogin>

/**
 * `confirmed` doesn't count as an end here: it leads to a new look at the binding.
 */
export const hasEnded = ({ status }: WeixinLogin): boolean => status === 'expired' || status === 'failed'

interface Listeners {
  /** It is known anew whether the agent is bound. */
  onSettled(): void
  /**
   * Called when a login has its session key and polling has begun.
   */
  onLoginShown(): void
  onNotInitialized(): void
}

export function useWeixinBinding({ onSettled, onLoginShown, onNotInitialized }: Listeners) {
  const isBound = ref(false)
  const bindingFlowVisible = ref(false)
  const unbindLoading = ref(false)
  const login = reactive(noLogin())
  let generation = 0
  // Lets the very first unbinding pass the pause check.
  let lastUnbinding = -Infinity

  const poller = createPoller({
    intervalMs: LOGIN_POLL_INTERVAL_MS,
    // Reads the key at each request, so the poller can exist before any login does.
    ask: () => weixinApi.getWeixinLoginStatus(login.sessionKey),
    take: (outcome) => takeStatus(outcome, false),
  })

  /** Stops all requests, and leaves what is shown. */
  function pause() {
    // Requests under way aren't cancelled; the new number makes `ask` drop their answers.
    generation++
    poller.stop()
    // Code whose answer is dropped returns before it clears its flag. Left true, the flag would
    // block the next start or the next number.
    login.isStarting = login.verifyCodeSubmitting = false
  }
  onScopeDispose(pause)

  function closeBindingFlow() {
    pause()
    Object.assign(login, noLogin())
    bindingFlowVisible.value = false
  }

  /** Null for an answer that came too late. */
  async function ask<Data>(request: Promise<Outcome<Data>>): Promise<Outcome<Data> | null> {
    // Noted before the wait; read afterwards it would match every time.
    const own = generation
    const outcome = await request
    return own === generation ? outcome : null
  }

  // A missing agent isn't shown as an error: the flow closes and the listener is told. Other
  // failures leave their text in the chosen place.
  function fail(
    outcome: Refused | Failed,
    fallback: string,
    place: 'message' | 'verifyCodeError' = 'message',
  ) {
    if (agentErrorCode(outcome) !== AGENT_ERROR_INIT_REQUIRED) {
      login[place] = messageOf(outcome, fallback)
      return
    }
    isBound.value = false
    closeBindingFlow()
    onNotInitialized()
  }

  function settle(bound: boolean) {
    isBound.value = bound
    // Unbound leaves the login as it is, so asking for the binding doesn't wipe a code on screen.
    if (bound) closeBindingFlow()
    onSettled()
  }

  async function loadBindingStatus() {
    login.message = ''
    const outcome = await ask(weixinApi.getWeixinBinding())
    // An answer without data counts as not bound.
    if (outcome?.kind === 'done') settle(outcome.data?.bound === true)
    else if (outcome) fail(outcome, translate('agentWeixinPage.error.bindingStatusFailed'))
  }

  function applyLoginQRCode(state: AgentWeixinLoginState) {
    // An answer without a code keeps the one on screen. The image wins over the raw text, and the
    // other field is emptied so that the two can't disagree.
    if (state.qrcode_image || state.qrcode) {
      login.qrcodeImage = state.qrcode_image ?? ''
      login.qrcodeRaw = state.qrcode_image ? '' : state.qrcode!
    }
    login.qrcodeExpiresAt = state.expires_at || login.qrcodeExpiresAt
    login.status = state.status || login.status
    // Blocked numbers explain the new code better than a plain refresh, so they are looked at
    // first.
    if (state.verify_code_blocked) {
      login.verifyCodeError = ''
      login.qrcodeNotice = state.refreshed ? 'verifyCodeBlockedRefreshed' : 'verifyCodeBlockedRetrying'
    } else if (state.refreshed) login.qrcodeNotice = 'qrcodeRefreshed'
  }

  async function startWeixinLoginFlow() {
    // Must come before `pause`, which clears this flag: a second press would otherwise drop the
    // start under way.
    if (login.isStarting) return
    pause()
    Object.assign(login, noLogin(), { isStarting: true })
    const outcome = await ask(weixinApi.startWeixinLogin())
    // A later generation owns the state by now, so not even the flag is touched.
    if (!outcome) return
    login.isStarting = false
    if (outcome.kind !== 'done') return fail(outcome, translate('agentWeixinPage.error.loginStartFailed'))
    const state = outcome.data ?? {}
    if (state.binding?.bound) return settle(true)
    applyLoginQRCode(state)
    login.sessionKey = state.session_key ?? ''
    // No status can be asked for without a key, so polling doesn't start and the message takes the
    // place of the status.
    if (!login.sessionKey) {
      login.message = translate('agentWeixinPage.error.sessionKeyMissing')
      return
    }
    poller.start()
    onLoginShown()
  }

  // Serves the poller and `submitVerifyCode` alike. With `hasCode`, a failure is shown as an error
  // of the number, and polling has to be started again, because it stopped when the number was
  // asked for.
  function takeStatus(outcome: Outcome<AgentWeixinLoginState | null>, hasCode: boolean): void {
    if (outcome.kind !== 'done')
      return fail(
        outcome,
        translate('agentWeixinPage.error.loginStatusFailed'),
        hasCode ? 'verifyCodeError' : 'message',
      )
    const state = outcome.data ?? {}
    login.message = ''
    applyLoginQRCode(state)
    if (state.binding?.bound) return settle(true)
    // The login is through, but the answer doesn't say that the agent is bound, so the binding
    // itself is asked for. Polling stops first, or each further status would ask again.
    if (state.already_connected || login.status === 'confirmed' || login.status === 'already_connected') {
      poller.stop()
      return void loadBindingStatus()
    }
    // Once numbers are blocked, only the next status can bring the new code.
    if (state.verify_code_blocked && login.status === 'need_verifycode') login.status = 'pending'
    else if (state.verify_code_required && !state.verify_code_blocked) login.status = 'need_verifycode'

    if (login.status === 'scanned') login.qrcodeNotice = ''
    // Being asked again right after sending a number means that it didn't match.
    if (login.status === 'need_verifycode' && hasCode)
      login.verifyCodeError = translate('agentWeixinPage.weixin.verifyCodeMismatch')
    // Polling rests while the user has a number to enter, and ends with the login. After an
    // accepted number it goes on until the service settles the matter.
    if (login.status === 'need_verifycode' || hasEnded(login)) poller.stop()
    else if (hasCode) poller.start()
  }

  async function submitVerifyCode(code: string) {
    if (login.verifyCodeSubmitting) return
    // Digits of any count pass; whether the number is right is for the service to say.
    const isNumber = /^\d+$/.test(code)
    login.verifyCodeError = isNumber ? '' : translate('agentWeixinPage.weixin.verifyCodeInvalid')
    if (!isNumber) return
    login.verifyCodeSubmitting = true
    const outcome = await ask(weixinApi.getWeixinLoginStatus(login.sessionKey, code))
    if (!outcome) return
    login.verifyCodeSubmitting = false
    takeStatus(outcome, true)
  }

  async function handleUnbind() {
    // The flag covers the request itself, and the pause covers a second press soon after. It
    // counts from the start of the last attempt, so a quick answer doesn't shorten it.
    if (unbindLoading.value || Date.now() - lastUnbinding < UNBIND_PAUSE_MS) return
    lastUnbinding = Date.now()
    unbindLoading.value = true
    // Not sent through `ask`, so the answer counts even if the login was paused or closed
    // meanwhile.
    const outcome = await weixinApi.unbindWeixin()
    unbindLoading.value = false
    if (outcome.kind === 'done') {
      // Needed here because `settle(false)` leaves the flow open.
      closeBindingFlow()
      return settle(false)
    }
    // Either sign will do: the error code, or status 409 in the data of a refusal. Both get the
    // text about a binding in progress.
    const isTooSoon =
      agentErrorCode(outcome) === 'weixin_binding_recently_authorized' ||
      (outcome.kind === 'refused' && isRecord(outcome.data) && outcome.data.http_status === 409)
    const message = isTooSoon
      ? translate('agentWeixinPage.error.bindingInProgress')
      : messageOf(outcome, translate('agentWeixinPage.error.unbindFailed'))
    warn(message, UNBIND_WARNING_MS)
  }

  return {
    isBound,
    bindingFlowVisible,
    unbindLoading,
    login,
    loadBindingStatus,
    startWeixinLoginFlow,
    submitVerifyCode,
    handleUnbind,
    closeBindingFlow,
    pause,
  }
}
