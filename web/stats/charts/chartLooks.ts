/** The theme at the place where a chart stands. Charts take colours as values, not as variables. */
export interface ChartLooks {
  font: string
  text: string
  subtle: string
  line: string
  hairline: string
  background: string
  tooltipBackground: string
}

export function readChartLooks(element: Element): ChartLooks {
  const style = getComputedStyle(element)
  const value = (name: string) => style.getPropertyValue(name).trim()
  return {
    font: style.fontFamily.replaceAll('"', "'"),
    text: value('--text'),
    subtle: value('--text-subtle'),
    line: value('--line'),
    hairline: value('--line-light'),
    background: value('--sheet'),
    tooltipBackground: value('--tooltip'),
  }
}

export const CHART_GREEN = '#55BB8E'
