import { onScopeDispose, ref } from 'vue'
import { isRecord, isText, parseJson } from '@common/checks'
import { snackbarService } from '@web/kit'
import { environment, host } from '@web/services'
import { translate } from '@web/shell/i18n'

const AUTHORISATION = 'https://appleid.apple.com/auth/authorize'

/** Made anew for each sign-in. They come back with its answer. */
interface Marks {
  state: string
  nonce: string
}

function buildLoginUrl(marks: Marks): string {
  const { appleClientId = '', serviceAddress } = environment.configuration
  const wish = new URLSearchParams({
    response_type: 'code id_token',
    response_mode: 'form_post',
    client_id: appleClientId,
    redirect_uri: `${serviceAddress}/apple_account/login_by_identity_token_web`,
    scope: 'name email',
    ...marks,
  })
  // Apple takes no plus sign for a blank.
  return `${AUTHORISATION}?${String(wish).replaceAll('+', '%20')}`
}

/** The host shows Apple's pages in a window of their own, and hands over what the service answers at their end. */
export function useAppleSignIn(onAnswer: (data: unknown) => unknown) {
  const isWaiting = ref(false)
  let marks: Marks | null = null

  const stopWaiting = () => void (isWaiting.value = false)

  onScopeDispose(host.listen('close-new-window', stopWaiting))
  onScopeDispose(
    host.listen('apple-account-login-by-identity-token-web', ({ data }) => {
      const answer = isText(data) ? parseJson(data) : data
      const {
        code,
        message,
        data: payload,
        state,
        nonce,
      } = isRecord(answer) ? answer : ({} as Record<string, unknown>)
      const isSuccess = String(code) === '0'
      // Otherwise a page in that window could sign the user in to somebody else's account.
      if (isSuccess && marks && state === marks.state && nonce === marks.nonce) {
        marks = null
        return void onAnswer(payload)
      }
      const reason = !isSuccess && isText(message) && message
      snackbarService.error(reason || translate('login.message.login_failed'))
    }),
  )

  return {
    isOffered: host.shared.system === 'mac' && host.shared.isStoreBuild,
    isWaiting,
    stopWaiting,
    start() {
      isWaiting.value = true
      marks = { state: environment.random.uuid(), nonce: environment.random.uuid() }
      host.send('openNewWindow', buildLoginUrl(marks))
    },
  }
}
