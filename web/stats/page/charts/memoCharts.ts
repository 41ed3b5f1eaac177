/** The charts of all memos: by length, by the time of the week, by where they were written, by what they hold. */
import { BarChart, PieChart, ScatterChart } from 'echarts/charts'
import { GridComponent, LegendComponent, PolarComponent } from 'echarts/components'
import { use } from 'echarts/core'
import type { MemoStatBreakdown } from '@web/data'
import { translate } from '@web/shell/i18n'
import { CHART_GREEN, type ChartLooks } from '../../charts/chartLooks'
import { WEEKDAY_TEXTS } from '../../heatGrid/heatWeeks'

use([BarChart, PieChart, ScatterChart, GridComponent, LegendComponent, PolarComponent])

const HOURS = Array.from({ length: 24 }, (_, hour) => `${hour}:00`)
const LONGEST_BOUND = 1000

const memos = (count: number) => `${count}${translate('components.charts.bar.tip')}`

export const lengthChart =
  ({ wordCountByRange }: MemoStatBreakdown) =>
  ({ text, hairline, background }: ChartLooks) => ({
    tooltip: {
      trigger: 'axis',
      axisPointer: { type: 'shadow' },
      formatter: ([{ name, value }]: [{ name: string; value: number }]) =>
        `${name} ${translate('components.charts.bar.word')}<br>${memos(value)}`,
    },
    polar: { radius: ['8%', '80%'] },
    angleAxis: {
      type: 'category',
      data: Object.keys(wordCountByRange).map((bound) =>
        Number(bound) > LONGEST_BOUND ? `${LONGEST_BOUND}+` : bound,
      ),
      axisLine: { lineStyle: { color: hairline } },
      axisLabel: { color: text, interval: 0 },
    },
    radiusAxis: {
      minInterval: 1,
      z: 3,
      axisLine: { show: false },
      axisTick: { show: false },
      axisLabel: { color: text, textBorderColor: background, textBorderWidth: 3, showMinLabel: false },
      splitLine: { lineStyle: { color: hairline } },
    },
    series: {
      type: 'bar',
      coordinateSystem: 'polar',
      data: Object.values(wordCountByRange),
      barMinHeight: 2,
      itemStyle: { color: CHART_GREEN, borderRadius: 4 },
    },
  })

/** Hours run downwards, so that a narrow window has room for the week too. */
export const timeChart =
  ({ memoCountByWeekAndHour: cells }: MemoStatBreakdown) =>
  ({ subtle, hairline }: ChartLooks) => {
    const days = WEEKDAY_TEXTS.map((key) => translate(key))
    const most = Math.max(...cells.map(([, , count]) => count))
    const axis = {
      type: 'category',
      axisLine: { show: false },
      axisTick: { show: false },
      axisLabel: { color: subtle },
    }
    return {
      tooltip: {
        formatter: ({ value: [day, hour, count] }: { value: [number, number, number] }) =>
          `${days[day]} ${HOURS[hour]}<br>${memos(count)}`,
      },
      grid: { left: 0, right: 0, top: 8, bottom: 8 },
      xAxis: { ...axis, data: days, position: 'top' },
      yAxis: {
        ...axis,
        data: HOURS,
        inverse: true,
        splitLine: { show: true, lineStyle: { color: hairline } },
      },
      series: {
        type: 'scatter',
        data: cells.map(([hour, weekday, count]) => [(weekday + 6) % 7, hour, count]),
        // The area of a dot tells its count.
        symbolSize: ([, , count]: [number, number, number]) => Math.max(26 * Math.sqrt(count / most), 5),
        itemStyle: { color: CHART_GREEN, opacity: 0.85 },
      },
    }
  }

const pieChart =
  (name: string, color: string[], slices: [name: string, value: number | undefined][]) =>
  ({ text, subtle, background }: ChartLooks) => ({
    color,
    tooltip: {
      formatter: (slice: { name: string; value: number; percent: number }) =>
        `${name}<br>${slice.name} ${slice.value} (${slice.percent}%)`,
    },
    legend: { bottom: 0, textStyle: { color: text }, inactiveColor: subtle },
    series: {
      type: 'pie',
      name,
      radius: ['34%', '58%'],
      itemStyle: { borderColor: background, borderWidth: 2, borderRadius: 6 },
      label: { color: text, formatter: '{b}\n{c}', lineHeight: 18, overflow: 'none' },
      data: slices
        .filter(([, value]) => value !== undefined)
        .map(([name, value]) => ({
          name,
          value,
          label: { show: value !== 0 },
          labelLine: { show: value !== 0 },
        })),
    },
  })

export const platformChart = ({ memoCountBySource: counts }: MemoStatBreakdown) =>
  pieChart(
    translate('pages.RecordStat.charts.platform'),
    ['#fc636b', '#6a67ce', '#1aafd0', '#3be8b0', '#9d9d9d'],
    [
      ['APP', counts.app],
      [translate('pages.RecordStat.platform.web'), counts.web],
      [translate('pages.RecordStat.platform.wechat'), counts.wx],
      ['API', counts.api],
      [translate('pages.RecordStat.source.other'), counts.other],
    ],
  )

export const typeChart = ({ memoCountByType: counts }: MemoStatBreakdown) =>
  pieChart(
    translate('pages.RecordStat.charts.memoTypes'),
    ['#00b6e3', '#ff8833', '#8aba56'],
    (['text', 'image', 'link'] as const).map((kind) => [
      translate(`pages.RecordStat.type.${kind}`),
      counts[kind],
    ]),
  )
