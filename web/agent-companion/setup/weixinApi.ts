import { ApiClient } from '@web/services'

export interface AgentWeixinBinding {
  bound?: boolean
}

/** Where one login by QR code stands. */
export interface AgentWeixinLoginState {
  session_key?: string
  /** "pending", "scanned", "need_verifycode", "confirmed", "already_connected", "expired" or "failed" */
  status?: string
  /** The picture of the code, or else its content. */
  qrcode_image?: string
  qrcode?: string
  expires_at?: string
  /** The service has replaced the code. */
  refreshed?: boolean
  verify_code_blocked?: boolean
  verify_code_required?: boolean
  already_connected?: boolean
  binding?: AgentWeixinBinding
}

export const weixinApi = {
  getWeixinBinding: () => ApiClient.get<AgentWeixinBinding | null>('/agent/weixin/binding'),
  startWeixinLogin: () => ApiClient.post<AgentWeixinLoginState | null>('/agent/weixin/login/start'),
  getWeixinLoginStatus: (session_key: string, verify_code?: string) =>
    ApiClient.post<AgentWeixinLoginState | null>('/agent/weixin/login/status', { session_key, verify_code }),
  unbindWeixin: () => ApiClient.delete('/agent/weixin/binding', {}, { silent: true }),
}
