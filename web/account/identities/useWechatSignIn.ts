/*
 * Gets an answer of the service for `onAnswer` in one of two ways, chosen during setup by the
 * browser and the configured app id. Outside WeChat, `showCode` fetches a code and `poller` asks
 * about it until it is accepted, the polls run out or `stop` is called. In WeChat the page leaves
 * for the authorisation and is loaded again with a code, which `comeBack` trades; the state it
 * compares waits in session storage meanwhile.
 */
import { onScopeDispose, ref } from 'vue'
import { useRoute } from 'vue-router'
import { snackbarService } from '@web/kit'
import { ApiClient, createPoller, environment, getUrlQuery, newestWins } from '@web/services'
import { translate } from '@web/shell/i18n'
import { redirectAfterLogin } from '@web/shell/router/redirectAfterLogin'

const POLL_MS = 3000
/**
 * Twenty polls, three seconds apart, give a code about a minute.
 */
const MOST_POLLS = 20
const AUTHORISATION = 'https://open.weixin.qq.com/connect/oauth2/authorize'
const STATE_KEY = 'kovra_wechat_state'

export const isInWechat = (): boolean => /MicroMessenger/i.test(environment.userAgent)

const post = <Data>(path: string, parameters = {}, silent = false) =>
  ApiClient.callAuthV2<Data>('POST', `/wechat_account/${path}`, parameters, { silent })

/** Signs in by a code that the user scans, or in WeChat's own browser by a visit to its authorisation. */
export function useWechatSignIn(onAnswer: (data: unknown) => unknown) {
  const route = useRoute()
  /** The code that is shown. */
  const info = ref<{ uniqueKey: string; url: string } | null>(null)
  const beginNewest = newestWins()
  let polls = 0

  const poller = createPoller({
    intervalMs: POLL_MS,
    ask: () => post('login_by_oa_qrcode', { uniqueKey: info.value?.uniqueKey }, true),
    take(outcome) {
      // Only answers other than `done` are counted: the 19th returns here, the 20th goes on to the
      // timeout.
      if (outcome.kind !== 'done' && ++polls < MOST_POLLS) return
      stop()
      if (outcome.kind === 'done') onAnswer(outcome.data)
      else snackbarService.info(translate('login.message.wx_login_timeout'))
    },
  })

  function stop() {
    // Outdates a code that is still being fetched, so that it can't appear after closing.
    beginNewest()
    poller.stop()
    info.value = null
  }
  onScopeDispose(stop)

  async function showCode() {
    stop()
    // Has to follow `stop`, which would outdate this request too.
    const isNewest = beginNewest()
    const outcome = await post<typeof info.value>('generate_oa_login_qrcode')
    if (!isNewest() || outcome.kind !== 'done' || !outcome.data?.uniqueKey) return
    info.value = outcome.data
    polls = 0
    poller.start({ waitsFirst: true })
  }

  const { weChatAppId, webAddress = location.origin } = environment.configuration
  const query = () => ({ ...getUrlQuery(location.href), ...route.query })

  function visitAuthorisation(appid: string) {
    const state = environment.random.uuid().replaceAll('-', '')
    environment.sessionStorage.setItem(STATE_KEY, state)
    const target = query().redirect_after ?? redirectAfterLogin.read()
    // The target is encoded here and once more by `URLSearchParams`: `/a` becomes `%2Fa`, then
    // `%252Fa`, so its own signs don't split the address.
    const back = `${webAddress}/#/login${target ? `?redirect_after=${encodeURIComponent(String(target))}` : ''}`
    const wish = new URLSearchParams({
      appid,
      redirect_uri: back,
      response_type: 'code',
      scope: 'snsapi_userinfo',
      state,
    })
    location.assign(`${AUTHORISATION}?${wish}#wechat_redirect`)
  }

  async function comeBack() {
    const { code, state, redirect_after: target } = query()
    const expected = environment.sessionStorage.getItem(STATE_KEY)
    // A state counts once: loading the same address again finds nothing to compare with.
    environment.sessionStorage.removeItem(STATE_KEY)
    // Otherwise a link with somebody's code would sign its reader in to that person's account.
    if (!expected || state !== expected) return
    // A target that is stored already wins over the one in the address.
    if (typeof target === 'string' && target.startsWith('/') && !redirectAfterLogin.read())
      redirectAfterLogin.write(target)
    const outcome = await post('login_by_code', { code })
    if (outcome.kind === 'done') onAnswer(outcome.data)
  }

  const appId = isInWechat() ? weChatAppId : undefined
  // In WeChat, setup alone is enough to leave the page, without a call of `start`.
  if (appId && query().code) void comeBack()
  else if (appId) visitAuthorisation(appId)

  return { info, stop, start: () => (appId ? visitAuthorisation(appId) : showCode()) }
}
