import { onScopeDispose, ref } from 'vue'
import { isRecord, isText, parseJson } from '@common/checks'
import { snackbarService } from '@web/kit'
import { environment, host } from '@web/services'
import { translate } from '@web/shell/i18n'

const AUTHORISATION = 'https://appleid.apple.com/auth/authorize'

function buildLoginUrl(): string {
  const { appleClientId = '', serviceAddress } = environment.configuration
  const wish = new URLSearchParams({
    response_type: 'code id_token',
    response_mode: 'form_post',
    client_id: appleClientId,
    redirect_uri: `${serviceAddress}/apple_account/login_by_identity_token_web`,
    scope: 'name email',
    state: 'state',
    nonce: 'nonce',
  })
  // Apple takes no plus sign for a blank.
  return `${AUTHORISATION}?${String(wish).replaceAll('+', '%20')}`
}

/** The host shows Apple's pages in a window of their own, and hands over what the service answers at their end. */
export function useAppleSignIn(onAnswer: (data: unknown) => unknown) {
  const isWaiting = ref(false)

  onScopeDispose(host.listen('close-new-window', () => (isWaiting.value = false)))
  onScopeDispose(
    host.listen('apple-account-login-by-identity-token-web', ({ data }) => {
      const answer = isText(data) ? parseJson(data) : data
      const { code, message, data: payload } = isRecord(answer) ? answer : ({} as Record<string, unknown>)
      if (String(code) === '0') onAnswer(payload)
      else
        snackbarService.error(isText(message) && message ? message : translate('login.message.login_failed'))
    }),
  )

  return {
    isOffered: host.shared.system === 'mac' && host.shared.isStoreBuild,
    isWaiting,
    start() {
      isWaiting.value = true
      host.send('openNewWindow', buildLoginUrl())
    },
  }
}
