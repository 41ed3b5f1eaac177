import type { ReportStatus } from '@common/service/annualReport'

const reserveCloseTime = Date.parse('2026-01-06T12:00:00+08:00')
const reportOpenTime = Date.parse('2026-01-07T12:00:00+08:00')

export interface StatusButton {
  text: string
  /** Without one, the button only tells what the user waits for. */
  action?: 'reserve' | 'start-insight' | 'write'
  isDisabled?: boolean
}

const OPEN: StatusButton = { text: '开启我的年度洞察', action: 'start-insight' }
const GENERATING: StatusButton = { text: '生成中，预计等待 30 分钟' }

/** What the one button of the report's first page says and does. */
export function statusButton(status: ReportStatus, now: number): StatusButton {
  const isOpen = now >= reportOpenTime
  switch (status) {
    case 'eligible':
      if (isOpen) return OPEN
      return now < reserveCloseTime
        ? { text: '预约我的年度洞察', action: 'reserve' }
        : { text: '2026/01/07 12:00 开启', isDisabled: true }
    case 'reserved':
      return isOpen ? GENERATING : { text: '已预约，将于 2026/01/07 开启' }
    case 'generating':
      return GENERATING
    case 'not_eligible':
      return { text: '继续记录', action: 'write' }
    case 'completed':
      return OPEN
  }
}
