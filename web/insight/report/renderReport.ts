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

/**
 * Cuts a report into parts that read the same alone as together. While it is typed only the last one changes, so a
 * frame costs the same in a long report as in a short one.
 */
export function blocksOf(text: string): string[] {
  const blocks: string[][] = [[]]
  let fence = ''
  let before = text.slice(0, 1)
  for (const line of text.split('\n')) {
    if (!fence && !before.trim() && line && !GOES_ON.test(line)) blocks.push([])
    blocks.at(-1)!.push(line)
    const mark = FENCE.exec(line)?.[1]
    if (mark && (!fence || fence === mark)) fence = fence ? '' : mark
    before = line
  }
  return blocks.map((lines) => lines.join('\n'))
}
