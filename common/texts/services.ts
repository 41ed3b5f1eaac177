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
  stranger: {
    zh: '本机的另一个程序占用了 kovra 服务的地址。笔记会留在这里，不会发给它。如果 kovra 丢失了数据，请先导出笔记再退出。',
    en: 'Another program answers in place of the service of kovra. Your memos stay here, and nothing is sent to it. If kovra has lost its data, export your memos and log out.',
    'zh-TW':
      '本機的另一個程式佔用了 kovra 服務的位址。筆記會留在這裡，不會傳給它。如果 kovra 丟失了資料，請先導出筆記再登出。',
  },
  /** Where somebody signs in. */
  gone: {
    zh: 'kovra 的服务没有在运行，什么都没有发送。请退出 kovra 后重新启动，再用它显示的页面登录。',
    en: 'The service of kovra isn’t running, and nothing was sent. Quit kovra, start it again, and use the page that it shows.',
    'zh-TW': 'kovra 的服務沒有在執行，什麼都沒有傳送。請結束 kovra 後重新啟動，再用它顯示的頁面登入。',
  },
  /** In a browser, whose tabs stay open. */
  closed: {
    zh: 'kovra 已经关闭，另一个程序占用了它的地址。你写的内容会留在这里，不会发给它。请重新启动 kovra，再打开它显示的地址。',
    en: 'kovra was closed, and another program has taken its address. What you write stays here, and nothing is sent to it. Start kovra again, and open the address that it prints.',
    'zh-TW':
      'kovra 已經關閉，另一個程式佔用了它的位址。你寫的內容會留在這裡，不會傳給它。請重新啟動 kovra，再開啟它顯示的位址。',
  },
  /** In a browser that has lost the database of the page. */
  loadAgain: {
    zh: '这个页面读不到笔记了，请重新加载页面。',
    en: 'This page can no longer read your memos. Please load it again.',
    'zh-TW': '這個頁面讀不到筆記了，請重新載入頁面。',
  },
  /** In the report for developers, below a request that got no answer. */
  noAnswerHint: {
    zh: '没有收到 HTTP 响应（状态通常为 0）：可能是离线、DNS、TLS、代理、防火墙或跨域拒绝。网页视图可能不会给出真实的状态和内容。',
    en: 'No HTTP answer arrived (the status is usually 0): offline, DNS, TLS, proxy, firewall or cross-origin refusal. The web view may hide the real status and body.',
    'zh-TW':
      '沒有收到 HTTP 回應（狀態通常為 0）：可能是離線、DNS、TLS、代理、防火牆或跨來源拒絕。網頁檢視可能不會給出真實的狀態和內容。',
  },
})
