/**
 * While a text here is ahead of the service, we remember which of the service's versions it already takes
 * into account: the one that it was written over, and those that were sent but never confirmed. When the
 * service shows one of these, nobody else has changed the memo. Any other version is somebody else's work.
 *
 * A memo without such rows holds what the service holds, or was never there.
 */
import { plainFieldsOf, type PlainFields } from '@common/memos/plainFields'
import { textDigest } from '@common/service/signature'
import type { LocalDatabase } from '../database'
import { attachmentsOf, fileIdsFingerprint, type Attachment } from '../files/fileLists'
import type { ContentHistory, MemoRecord } from '../records'

type Version = Pick<MemoRecord, 'content' | 'files' | 'file_ids' | 'updated_at' | keyof PlainFields>

export const isKnownContent = (known: readonly ContentHistory[], content: string): boolean =>
  known.length > 0 && isAmong(known, 'hash', textDigest(content))

export const isKnownAttachments = (
  known: readonly ContentHistory[],
  attachments: readonly Attachment[],
): boolean => isAmong(known, 'file_hash', fileIdsFingerprint(attachments))

const isAmong = (known: readonly ContentHistory[], field: 'hash' | 'file_hash', value: string) =>
  known.some((version) => version[field] === value)

/** Takes more versions into account: those that are about to be sent, and may or may not arrive. */
export const addSentVersions = (database: LocalDatabase, memos: readonly MemoRecord[]): Promise<unknown> =>
  database.memo_content_histories.bulkAdd(
    memos.map((memo) => ({ ...describe(memo.slug, memo), is_sent: true as const })),
  )

/** Takes a sent version back that the service refused. */
export const forgetSentVersion = (database: LocalDatabase, slug: string, content: string): Promise<unknown> =>
  database.memo_content_histories
    .where('slug')
    .equals(slug)
    .and(({ hash, is_sent }) => !!is_sent && hash === textDigest(content))
    .delete()

/** From now on only this version counts as taken into account; with none, text and service agree. */
export async function setKnownVersion(
  database: LocalDatabase,
  slug: string,
  version: Version | null,
): Promise<void> {
  await database.memo_content_histories.where('slug').equals(slug).delete()
  if (version) await database.memo_content_histories.add(describe(slug, version))
}

/** Takes into account what the service holds of memos that agreed with it until now. */
export async function addKnownVersions(database: LocalDatabase, memos: readonly MemoRecord[]): Promise<void> {
  await database.memo_content_histories.bulkAdd(memos.map((memo) => describe(memo.slug, memo)))
}

const describe = (slug: string, version: Version): ContentHistory => ({
  slug,
  hash: textDigest(version.content),
  content: version.content,
  file_hash: fileIdsFingerprint(attachmentsOf(version)),
  updated_at: version.updated_at,
  ...plainFieldsOf(version),
})
