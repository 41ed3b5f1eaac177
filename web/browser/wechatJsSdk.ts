/** WeChat's own script, without which a page in its browser cannot open the phone app. */
import { WECHAT_SCRIPT } from '@common/pages/configuration'
import { ApiClient } from '@web/services'

const INTERFACES = ['onMenuShareTimeline', 'onMenuShareAppMessage']

interface Signature {
  appId: string
  timestamp: number
  nonceStr: string
  signature: string
  openTagList: string[]
}

interface Sdk {
  config(setup: Signature & { debug: boolean; jsApiList: string[] }): void
  ready(run: () => void): void
  error(run: (error: unknown) => void): void
}

const loadSdk = () =>
  new Promise<Sdk>((resolve, reject) => {
    const onload = () => resolve((window as unknown as { wx: Sdk }).wx)
    document.head.append(
      Object.assign(document.createElement('script'), { src: WECHAT_SCRIPT, onload, onerror: reject }),
    )
  })

async function configure(): Promise<boolean> {
  const url = location.href.split('#')[0]
  const answer = await ApiClient.get<Signature>('/wechat/jssdk_sign/', { url }, { silent: true })
  if (answer.kind !== 'done') return false
  const { appId, timestamp, nonceStr, signature, openTagList } = answer.data
  const sdk = await loadSdk()
  return new Promise((resolve) => {
    sdk.config({ debug: false, appId, timestamp, nonceStr, signature, openTagList, jsApiList: INTERFACES })
    sdk.error((error) => {
      console.error('微信JS-SDK配置失败:', error)
      resolve(false)
    })
    sdk.ready(() => {
      console.log('微信JS-SDK配置成功')
      resolve(true)
    })
  })
}

let configuring: Promise<boolean> | undefined

/** Answers whether the script is ready. It is set up once a page, and never fails towards its caller. */
export const initWechatJsSdk = (): Promise<boolean> =>
  (configuring ??= configure().catch((error: unknown) => {
    console.error('初始化微信JS-SDK失败:', error)
    return false
  }))
