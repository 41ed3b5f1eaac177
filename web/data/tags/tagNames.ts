const MARKUP: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }

/** A path as memos and tables hold it: as markup, in which quotes stand as they are. */
export const storedTagPath = (path: string): string => path.replace(/[&<>]/g, (sign) => MARKUP[sign]!)

/** Tags stand in memos as their HTML does: "a&b" as "a&amp;b". Callers hold either form. */
export function tagForms(path: string): { plain: string; escaped: string } {
  const plain = path.replaceAll('&amp;', '&')
  return { plain, escaped: storedTagPath(plain) }
}

export const bothForms = (path: string): string[] => [...new Set(Object.values(tagForms(path)))]
