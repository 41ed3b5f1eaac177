/**
 * The slugs that the service gave to new memos while this device could store nothing, because its disk was full. Without
 * them the next sync would send those memos again, though by then somebody may have changed or deleted them. They lie
 * outside the database, which has no room for them.
 */
import { isRecord, isText, parseJson } from '@common/checks'
import type { DataContext } from '../context'

const KEY = 'answeredCreates'

function read({ services }: DataContext): Map<string, string> {
  const stored = parseJson(services.environment.storage.getItem(KEY))
  const entries = isRecord(stored) ? Object.entries(stored) : []
  return new Map(entries.filter((entry): entry is [string, string] => isText(entry[1])))
}

function write({ services }: DataContext, slugs: ReadonlyMap<string, string>): void {
  const { storage } = services.environment
  if (slugs.size) storage.setItem(KEY, JSON.stringify(Object.fromEntries(slugs)))
  else storage.removeItem(KEY)
}

export const rememberAnswer = (context: DataContext, localSlug: string, slug: string): void =>
  write(context, read(context).set(localSlug, slug))

/** Those of the creates that still wait, by their local slugs. */
export function answeredAmong(
  context: DataContext,
  waiting: readonly { slug: string }[],
): Map<string, string> {
  const answered = read(context)
  if (!answered.size) return answered
  const left = new Map(
    waiting.flatMap(({ slug }) => (answered.has(slug) ? [[slug, answered.get(slug)!]] : [])),
  )
  if (left.size < answered.size) write(context, left)
  return left
}
