/*
 * Asks the host for the system's panel, listens for its result, and turns the code in it into what
 * `onAnswer` receives. `start` and the listener share `isWaiting`, which falls with a result or
 * after two minutes without one. The timer and the listener belong to the scope that called the
 * composable.
 */
import { onScopeDispose, ref } from 'vue'
import { isRecord, isText, parseJson } from '@common/checks'
import { snackbarService } from '@web/kit'
import { ApiClient, debounce, host, isOhos } from '@web/services'
import { translate } from '@web/shell/i18n'
import { textIn } from './loginPayload'

/** A panel that fails tells nothing. */
const LONGEST_WAIT_MS = 120_000

/** The system's own panel gives a code, which the service trades for a session. */
export function useHuaweiSignIn(onAnswer: (data: unknown) => unknown) {
  const isWaiting = ref(false)
  // Another start within the two minutes begins them afresh.
  const giveUpLater = debounce(() => (isWaiting.value = false), LONGEST_WAIT_MS)

  function logAndTell(error: unknown) {
    console.error('huawei login flow error', error)
    snackbarService.error(translate('login.message.login_failed'))
  }

  async function trade(given: unknown) {
    const result = isText(given) ? parseJson(given) : given
    // What can't be read as a record ends as quietly as a cancelled panel, while a record without
    // a code is reported.
    const isCancelled = !isRecord(result) || result.status === false
    if (isCancelled) return
    const code = textIn(result, 'authCode', 'code', 'auth_code')
    if (!code) return snackbarService.error(translate('login.message.login_failed'))
    const outcome = await ApiClient.callAuthV2<object | null>('POST', '/huawei_account/login_by_code', {
      code,
      client_type: 'desktop',
    })
    if (outcome.kind !== 'done') return
    // The service's fields come last, so they win over the panel's of the same name.
    await onAnswer({
      huawei_union_id: textIn(result, 'unionId', 'unionID'),
      huawei_open_id: textIn(result, 'openId', 'openID'),
      ...outcome.data,
    })
  }

  onScopeDispose(giveUpLater.cancel)
  // The wait lasts until `onAnswer` is through, and an error thrown there is reported like one of
  // the trade.
  onScopeDispose(
    host.listen(
      'huawei-account-login-result',
      ({ data }) =>
        void trade(data)
          .catch(logAndTell)
          .finally(() => (isWaiting.value = false)),
    ),
  )

  return {
    isOffered: isOhos(),
    isWaiting,
    start() {
      isWaiting.value = true
      giveUpLater()
      host.send('huawei-account-login')
    },
  }
}
