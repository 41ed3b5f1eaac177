import { escapeText } from '@common/memos/markup'
import { escapeHtml, escapeHtmlLite } from '@web/services/text'

/** A path as memos and tables hold it: as markup. */
export const storedTagPath = (path: string): string => escapeText(path)

const SIGNS: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', '#39': "'" }

/** Tags stand in memos as their HTML does: "a&b" as "a&amp;b". Callers hold either form. */
export function tagForms(path: string): { plain: string; escaped: string } {
  const plain = path.replace(/&(amp|lt|gt|quot|#39);/g, (_, name: string) => SIGNS[name]!)
  return { plain, escaped: storedTagPath(plain) }
}

/** All texts by which memos may carry a tag: other clients write its quotes as "&quot;". */
export function formsOfTag(path: string): string[] {
  const { plain, escaped } = tagForms(path)
  return [...new Set([plain, escaped, escapeHtmlLite(plain), escapeHtml(plain)])]
}
