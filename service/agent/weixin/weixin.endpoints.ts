/*
 * Lets a signed-in account bind the agent to WeChat, ask whether it is bound, and unbind it. A
 * client starts a login, then polls its status with the session key and, when asked, a
 * verification code. Each poll loads the stored state, moves the login on and saves it again; the
 * scan and the confirmation are written to that same state by the simulated phone.
 */
import type { Backend } from '../../backend'
import type { AccountCall, Endpoints } from '../../http/routes'
import { isPlayed } from '../../simulation/outside'
import { isoTime } from '../agentState'
import { agentHandlers, refusals } from '../refusals'
import { newLogin, saveWeixin, weixinOf, type WeixinLogin } from './login'

const MOST_WRONG_CODES = 3
const UNBINDING_WAITS_SECONDS = 60

const shown = ({ key, status, qrcode, expiresAt, replaced }: WeixinLogin) => ({
  session_key: key,
  status,
  qrcode,
  expires_at: isoTime(expiresAt),
  refreshed: replaced !== undefined,
  verify_code_blocked: replaced === 'blocked',
  verify_code_required: status === 'need_verifycode',
  binding: status === 'confirmed' ? { bound: true } : undefined,
})

function startLogin({ backend, session }: AccountCall) {
  if (!isPlayed(backend, 'wechat')) return refusals.noWeixin
  if (weixinOf(backend, session.account).boundAt)
    return { status: 'already_connected', already_connected: true, binding: { bound: true } }
  const login = newLogin(backend)
  // Overwrites an unfinished login, so polls with its old key get "expired" from then on.
  saveWeixin(backend, session.account, { login })
  return shown(login)
}

/**
 * Works out the next login without saving it. A replacement keeps the key, so the client can go on
 * polling with the one it has. Expiry counts only while pending: once scanned, a login outlives
 * expiresAt.
 */
function advance(backend: Backend, login: WeixinLogin, typed: string): WeixinLogin {
  if (login.status === 'pending' && login.expiresAt <= backend.now())
    return { ...newLogin(backend, login.key), replaced: 'expired' }
  if (login.status !== 'need_verifycode' || !typed) return login
  if (typed === login.code) return { ...login, status: 'scanned' }
  const wrongCodes = login.wrongCodes + 1
  // The first and second wrong codes are only counted; the third brings a new QR code with the
  // count back at 0.
  return wrongCodes < MOST_WRONG_CODES
    ? { ...login, wrongCodes }
    : { ...newLogin(backend, login.key), replaced: 'blocked' }
}

function readLoginStatus({ backend, fields, session }: AccountCall) {
  const state = weixinOf(backend, session.account)
  if (state.login?.key !== fields.text('session_key')) return { status: 'expired' }
  const login = advance(backend, state.login, fields.text('verify_code'))
  // The stored copy drops the reason for a replacement while the answer below still carries it, so
  // the client hears of it once.
  saveWeixin(backend, session.account, { ...state, login: { ...login, replaced: undefined } })
  return shown(login)
}

export const agentWeixinEndpoints: Endpoints = {
  account: agentHandlers({
    'GET /api/v1/agent/weixin/binding': ({ backend, session }) => ({
      bound: Boolean(weixinOf(backend, session.account).boundAt),
    }),
    'DELETE /api/v1/agent/weixin/binding': ({ backend, session }) => {
      const { boundAt = 0 } = weixinOf(backend, session.account)
      // Bound at 1000, the agent can be unbound from 1060 on. Without a binding boundAt is 0, so
      // the request passes and clears any login under way.
      if (backend.now() < boundAt + UNBINDING_WAITS_SECONDS) return refusals.justBound
      saveWeixin(backend, session.account, {})
      return null
    },
    'POST /api/v1/agent/weixin/login/start': startLogin,
    'POST /api/v1/agent/weixin/login/status': readLoginStatus,
  }),
}
