/**
 * Hooks for a tracker of a deployment's own, beside the usage events: views call them where something of interest
 * happens, and `legacyTrack` is the one place to fill in. It records nothing.
 */
import type { Directive } from 'vue'
import { parseJson } from '@common/checks'
import { mergeQuery } from '../address/query'
import { environment } from '../pageServices'

type Visit = [feature: string, action: string, from?: string | null, params?: unknown, extra?: unknown]

export function legacyTrack(..._visit: Visit): void {}

export const trackFeature = (...visit: Visit): void => legacyTrack(...visit)

const PAGE_NAMES: Partial<Record<string, string>> = {
  notify: '每日回顾',
  lucky: '随机漫步',
  wechat: '微信输入',
  account: '账号详情',
  hotkey: '快捷键设置',
  notion_sync: 'Notion同步',
  export: '导出数据',
  stat: '记录统计',
  notifications: '消息通知',
  incoming_webhook: '记录API',
  search: '搜索结果',
}

export const trackPageVisit = (page: string, from?: string | null): void =>
  trackFeature('页面访问', PAGE_NAMES[page] ?? '首页', from)

interface TrackedClick {
  feature: string
  action: string
  /** JSON text. */
  params?: string
}

const trackers = new WeakMap<Element, TrackedClick>()

function onClick({ currentTarget }: Event): void {
  const { feature, action, params } = trackers.get(currentTarget as Element)!
  const { from } = mergeQuery(environment.pageAddress())
  trackFeature(feature, action, from, params ? parseJson(params) : null)
}

/** `v-baidu-event-tracking="{ feature, action }"`, imported by the view whose clicks are counted. */
export const vBaiduEventTracking: Directive<Element, TrackedClick> = {
  mounted(element, { value }) {
    trackers.set(element, value)
    element.addEventListener('click', onClick)
  },
  updated: (element, { value }) => void trackers.set(element, value),
}
