import { defineTexts } from './define'

/** What the client says when the service cannot be reached. */
export default defineTexts('services', {
  networkError: { zh: '网络异常，请稍后再试', en: 'Network error', 'zh-TW': '網路異常，請稍後再試' },
  timeout: { zh: '网络超时', en: 'Network timeout', 'zh-TW': '網路逾時' },
  requestFailed: {
    zh: '请求失败，请稍后再试',
    en: 'Request failed, please try again later',
    'zh-TW': '請求失敗，請稍後再試',
  },
  /** In the report for developers, below a request that got no answer. */
  noAnswerHint: {
    zh: '没有收到 HTTP 响应（状态通常为 0）：可能是离线、DNS、TLS、代理、防火墙或跨域拒绝。网页视图可能不会给出真实的状态和内容。',
    en: 'No HTTP answer arrived (the status is usually 0): offline, DNS, TLS, proxy, firewall or cross-origin refusal. The web view may hide the real status and body.',
    'zh-TW':
      '沒有收到 HTTP 回應（狀態通常為 0）：可能是離線、DNS、TLS、代理、防火牆或跨來源拒絕。網頁檢視可能不會給出真實的狀態和內容。',
  },
})
