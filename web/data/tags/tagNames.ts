import { escapeText } from '@common/memos/markup'

/** A path as memos and tables hold it: as markup. */
export const storedTagPath = (path: string): string => escapeText(path)

/** Tags stand in memos as their HTML does: "a&b" as "a&amp;b". Callers hold either form. */
export function tagForms(path: string): { plain: string; escaped: string } {
  const plain = path.replaceAll('&amp;', '&')
  return { plain, escaped: storedTagPath(plain) }
}

export const bothForms = (path: string): string[] => [...new Set(Object.values(tagForms(path)))]
