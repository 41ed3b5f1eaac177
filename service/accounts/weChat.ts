/** WeChat reaches the cloud service only. Here nobody could scan a code, so there is none unless a test does. */
import identityTexts from '@common/texts/identities'
import serviceTexts from '@common/texts/service'
import { confirm, refuse } from '../http/answers'
import type { AccountCall, Call, Endpoints, Handler } from '../http/routes'
import { randomText } from '../random'
import { isPlayed } from '../simulation/outside'
import { dropTicket, putTicket, readTicket } from '../storage/tickets'
import { identityOf, signInAs, signInByCode, unbindIdentity } from './identities'

const QR_SECONDS = 3 * 60
export const SIGN_IN_QR = 'wechat-sign-in'
export const BINDING_QR = 'wechat-binding'

/** Empty until somebody has scanned the code. */
export interface SignInQr {
  subject?: string
}

const { texts } = identityTexts

const whenPlayed =
  <Kind extends Call>(handler: Handler<Kind>): Handler<Kind> =>
  (call) =>
    isPlayed(call.backend, 'wechat')
      ? handler(call)
      : refuse(serviceTexts.texts.weChat.unavailable[call.language])

const boundOf = ({ backend, session }: AccountCall) => identityOf(backend, session.account, 'wechat')

function unbind({ backend, session, language }: AccountCall) {
  unbindIdentity(backend, session.account, 'wechat')
  return confirm(texts.unbound[language])
}

export const weChatEndpoints: Endpoints = {
  account: {
    'GET /api/v1/wechat/info': (call) => ({
      wechat_open_id: boundOf(call) ?? '',
      wechat_nickname: '',
      bind_qrcode_url: '',
    }),
    'GET /api/v1/wechat_account': (call) =>
      boundOf(call) ? { union_id_exists: true, oa_open_id_exists: true } : null,
    'POST /api/v1/wechat/unbind': unbind,
    'DELETE /api/v1/wechat_account': unbind,
    'POST /api/v1/wechat_account/generate_oa_bind_qrcode': whenPlayed(({ backend, session }) => {
      putTicket(backend, BINDING_QR, String(session.account), true, QR_SECONDS, session.account)
      return { bind_qrcode_url: `https://wechat.example/bind/${randomText(backend, 12)}` }
    }),
  },
  visitor: {
    'GET /api/v1/wechat/jssdk_sign': whenPlayed(({ backend }) => ({
      appId: 'played',
      timestamp: backend.now(),
      nonceStr: randomText(backend, 12),
      signature: randomText(backend, 24),
      openTagList: ['wx-open-launch-app'],
    })),
    'POST /api/v2/wechat_account/generate_oa_login_qrcode': whenPlayed(({ backend }) => {
      const uniqueKey = randomText(backend, 18)
      putTicket(backend, SIGN_IN_QR, uniqueKey, {} satisfies SignInQr, QR_SECONDS)
      // Whoever sees the picture must not learn the key that fetches the session.
      return { uniqueKey, url: `https://wechat.example/sign-in/${randomText(backend, 12)}` }
    }),
    'POST /api/v2/wechat_account/login_by_oa_qrcode': whenPlayed((call) => {
      const key = call.fields.text('uniqueKey')
      const qr = readTicket<SignInQr>(call.backend, SIGN_IN_QR, key)
      if (!qr?.subject) return refuse(texts[qr ? 'notScanned' : 'codeEnded'][call.language])
      dropTicket(call.backend, SIGN_IN_QR, key)
      return signInAs(call, { party: 'wechat', subject: qr.subject })
    }),
    'POST /api/v2/wechat_account/login_by_code': whenPlayed((call) =>
      signInByCode(call, 'wechat', call.fields.text('code')),
    ),
  },
}
