import { storedMemoText } from './plainText'
import { copyHtmlAndText } from './richClipboard'

/** Copies several memos as one text. */
export function copyMemos(memos: readonly { content: string }[]): Promise<void> {
  const contents = memos.map(({ content }) => content)
  // Other programs would put empty lines between paragraphs.
  const markup = contents.join('\n').replace(/<(\/?)p>/g, '<$1div>')
  return copyHtmlAndText(markup, contents.map(storedMemoText).join('\n\n'))
}
