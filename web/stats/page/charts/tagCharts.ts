/** The two charts of the tags. Both stay readable with hundreds: the tree grows, and the matrix folds. */
import { TreeChart, TreemapChart } from 'echarts/charts'
import { format, use } from 'echarts/core'
import { translate } from '@web/shell/i18n'
import { CHART_GREEN, type ChartLooks } from '../../charts/chartLooks'
import { countLeaves, type TagNode } from './tagHierarchy'

use([TreeChart, TreemapChart])

const ROW_PX = 26
/** The name of a tag stands between its dot and those of its children. */
const LEVEL_PX = 150
const MOST_TILES = 24
/** White words can be read on each. */
const TILE_COLORS = ['#2f855f', '#4470d6', '#c25450', '#9a6b16', '#7a5cc4', '#1f7f92', '#b04f86', '#5f7f2b']

type Hovered = { data?: Partial<TagNode> }

const tooltip = {
  formatter: ({ data }: Hovered) =>
    data?.path
      ? `#${format.encodeHTML(data.path)}<br>${data.count}${translate('components.charts.bar.tip')}`
      : '',
}

/** Branches stand twice as far apart as the leaves of one branch. */
function countRows(tags: readonly TagNode[]): number {
  const branches = tags.filter(({ children }) => children.length > 0)
  return (
    countLeaves(tags) +
    branches.reduce((sum, { children }) => sum + 1 + countRows(children) - countLeaves(children), 0)
  )
}

const countLevels = (tags: readonly TagNode[]): number =>
  tags.reduce((most, { children }) => Math.max(most, 1 + countLevels(children)), 0)

/** The room in which no two names of the tree touch. */
export const tagTreeSize = (tags: readonly TagNode[]) => ({
  minWidth: `${(countLevels(tags) + 1) * LEVEL_PX}px`,
  minHeight: `${(countRows(tags) + 1) * ROW_PX}px`,
})

export const tagTreeChart = (tags: TagNode[]) => (looks: ChartLooks) => ({
  tooltip,
  series: {
    type: 'tree',
    data: [{ name: '#', children: tags }],
    left: 24,
    right: LEVEL_PX,
    top: 0,
    bottom: 0,
    expandAndCollapse: false,
    symbol: 'circle',
    symbolSize: 8,
    itemStyle: { color: CHART_GREEN },
    lineStyle: { color: looks.line, width: 1 },
    label: {
      position: 'right',
      color: looks.text,
      textBorderColor: looks.background,
      textBorderWidth: 8,
      fontSize: 13,
      width: LEVEL_PX - 24,
      overflow: 'truncate',
      formatter: ({ data }: Hovered) => (data?.path ? `${data.name}  ${data.count}` : ''),
    },
  },
})

interface Tile extends Partial<Omit<TagNode, 'children'>> {
  value: number
  itemStyle: { color: string }
  children?: Tile[]
}

/** The largest tags of a level. The others share one tile, which opens like a tag. */
function tilesOf(tags: readonly TagNode[]): Tile[] {
  const shown = tags.length > MOST_TILES + 1 ? tags.slice(0, MOST_TILES) : tags
  const tiles = shown.map(({ children, ...tag }, index): Tile => ({
    ...tag,
    value: tag.count,
    itemStyle: { color: TILE_COLORS[index % TILE_COLORS.length]! },
    ...(children.length > 0 && { children: tilesOf(children) }),
  }))
  const others = tags.slice(shown.length)
  if (others.length === 0) return tiles
  const name = translate('pages.RecordStat.charts.otherTags', { count: others.length })
  // At most a sixth of the area, or it would crowd out the tags that are named.
  const sum = (nodes: readonly TagNode[]) => nodes.reduce((total, { count }) => total + count, 0)
  const value = Math.min(sum(others), sum(shown) / 5)
  return [...tiles, { name, value, itemStyle: { color: '#64696f' }, children: tilesOf(others) }]
}

export const tagMatrixChart = (tags: TagNode[]) => (looks: ChartLooks) => ({
  tooltip,
  series: {
    type: 'treemap',
    name: translate('pages.RecordStat.charts.allTags'),
    data: tilesOf(tags),
    left: 0,
    right: 0,
    top: 0,
    bottom: 40,
    leafDepth: 1,
    sort: false,
    roam: false,
    drillDownIcon: '▸',
    itemStyle: { borderColor: looks.background, gapWidth: 3, borderRadius: 6 },
    label: {
      color: '#fff',
      fontSize: 13,
      lineHeight: 18,
      formatter: ({ data }: Hovered) => [data?.name, data?.count].filter(Boolean).join('\n'),
    },
    breadcrumb: { bottom: 4, itemStyle: { color: looks.tooltipBackground, textStyle: { color: '#fff' } } },
  },
})
