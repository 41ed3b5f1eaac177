import { DBUtil } from '@web/data'
import { unescapeHtml } from '@web/services/text'

/** For stored rules that name tags: the same tags by today's names, or null when none has got another one. */
export async function renamedPaths(stored: readonly string[]): Promise<string[] | null> {
  const today = await Promise.all(stored.map((path) => DBUtil.currentTagPath(path)))
  return today.every((path, place) => path === unescapeHtml(stored[place]!)) ? null : [...new Set(today)]
}
