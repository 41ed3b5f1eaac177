import { escapeHtmlLite } from '@web/services/text'

/** Tags stand in memos as their HTML does: "a&b" as "a&amp;b". Callers hold either form. */
export function tagForms(path: string): { plain: string; escaped: string } {
  const plain = path.replaceAll('&amp;', '&')
  return { plain, escaped: escapeHtmlLite(plain) }
}

export const bothForms = (path: string): string[] => [...new Set(Object.values(tagForms(path)))]
