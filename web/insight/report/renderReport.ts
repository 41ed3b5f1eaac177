import { useMarkdown } from '@web/services/page/markdown'
import { MemoLinkConverter, REFERENCE_CLASS } from './memoLinkConverter'

const { renderMarkdown } = useMarkdown({
  removeBold: true,
  classes: new RegExp(`^${REFERENCE_CLASS}$`),
  customRules: { hr: () => '<p></p>' },
})

/** Safe to show, whatever the report holds. */
export const renderReport = (text: string): string =>
  // Models part a bold lead from its text by several blanks, where they mean a new line.
  renderMarkdown(MemoLinkConverter.convertToSvg(text.replace(/\*\*[^\S\n]{2,}(?=\S)/g, '** \n ')))

/** A line that goes on with a list, a quotation or an indented text. */
const GOES_ON = /^(\s|[-*+>]\s|\d+[.)]\s)/
const FENCE = /^ {0,3}(```|~~~)/

/** Where the last part of a text begins that reads the same alone as after the rest. Only whole lines can tell. */
function lastCutOf(text: string): number {
  let cut = 0
  let start = 0
  let fence = ''
  let followsGap = false
  for (const line of text.split('\n').slice(0, -1)) {
    if (!fence && followsGap && line && !GOES_ON.test(line)) cut = start
    const mark = FENCE.exec(line)?.[1]
    if (mark && (!fence || fence === mark)) fence = fence ? '' : mark
    followsGap = !line.trim()
    start += line.length + 1
  }
  return cut
}

/**
 * Cuts a growing report into blocks. All but the last of the `earlier` ones stay as they are, and two at most are
 * new. So a frame renders little, however long the report is and however late the frame comes.
 */
export function blocksOf(text: string, earlier: readonly string[] = []): string[] {
  const settled = earlier.slice(0, -1)
  const beginning = settled.join('')
  if (!text.startsWith(beginning)) return blocksOf(text)
  const rest = text.slice(beginning.length)
  const cut = lastCutOf(rest)
  return cut ? [...settled, rest.slice(0, cut), rest.slice(cut)] : [...settled, rest]
}
