import { plainFieldsOf } from '@common/memos/plainFields'
import { formatDateToLong, formatSecondsToDateString, todayLong } from '@common/dates'
import type { DataContext } from '../context'
import { type DraftName, endDraft } from '../drafts'
import { attachmentsOf } from '../files/fileLists'
import { localSlug, type MemoRecord } from '../records'
import { toPlain } from '../plain'
import { requireOwner } from '../owner'
import { findAttachments } from './attachments'
import { afterWrite } from './afterWrite'
import { withCurrentLinks } from './currentLinks'
import { queueCreate } from './queue'
import { withNewTagNames } from '../tags/renamedTags'
import { changeMemos, storeMemo } from './storeMemos'

/** A new memo, as far as its author knows it. */
export type NewMemo = Partial<MemoRecord> & Pick<MemoRecord, 'content'>

/** The record of a new memo: all that its author left open is filled in. */
export function newMemoRecord(memo: NewMemo, now: number, suffix?: string): MemoRecord {
  const { id: _id, ...given } = memo
  const slug = memo.slug || localSlug(now, suffix)
  const created_at_long =
    memo.created_at_long || (memo.created_at && formatDateToLong(memo.created_at)) || todayLong(now)
  const created = { created_at_long, created_at: formatSecondsToDateString(created_at_long, now) }
  return {
    ...given,
    ...created,
    ...plainFieldsOf(given),
    slug,
    fake_slug: memo.slug ? memo.fake_slug : slug,
    local_updated_at: created.created_at,
    local_updated_at_long: created.created_at_long,
    deleted_at: null,
    deleted_at_long: 0,
    source: 'web',
    pin: 0,
    tags: [],
  }
}

/**
 * Stores a new memo and queues it for the service. Answers the memo, or the error that kept it from being
 * stored: "AbortError" when there is no space. The draft that it was written from ends with it.
 */
export async function addMemo(
  context: DataContext,
  memo: NewMemo,
  ignoreSync = false,
  draft?: DraftName,
): Promise<MemoRecord | Error> {
  try {
    const stored = await changeMemos(context, async () => {
      if (draft) await endDraft(context, draft)
      const named = await withNewTagNames(context, memo.content, draft?.begunAt)
      const content = await withCurrentLinks(context, named)
      return insertMemo(context, { ...memo, content })
    })
    return await afterWrite(context, stored, ignoreSync)
  } catch (error) {
    return error as Error
  }
}

/** `addMemo` for callers that are inside a change already. */
export async function insertMemo(context: DataContext, memo: NewMemo): Promise<MemoRecord> {
  const { database, services } = context
  const { clock, random } = services.environment
  await requireOwner(database)
  let record = newMemoRecord(toPlain(memo), clock.now())
  // Two memos can be written in one millisecond.
  if (!memo.slug && (await database.memos.where('slug').equals(record.slug).count()))
    record = newMemoRecord(toPlain(memo), clock.now(), String(Math.trunc(1e9 * random.number())))
  Object.assign(record, await findAttachments(context, attachmentsOf(record)))
  await storeMemo(context, record)
  await queueCreate(context, record)
  return record
}
