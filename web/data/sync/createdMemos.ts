/**
 * A memo written here gets the service's slug when the service has stored it. We learn of that from the
 * answer to its create. When the answer is lost, the next pull brings the memo, or the create is sent again, just as it
 * was, and the service answers with what it has. Both times we know the memo by the name that went with it. A service
 * that keeps no such names shows us only its text and second of creation.
 */
import { havePlainFieldsChanged, mergePlainFields, plainFieldsOf } from '@common/memos/plainFields'
import type { DataContext } from '../context'
import { attachmentsOf, fieldsFor, fileIdsFingerprint, isPending, isUploadable } from '../files/fileLists'
import { withCurrentLinks } from '../memos/currentLinks'
import { applyEdit } from '../memos/editMemo'
import { setKnownVersion } from '../memos/knownVersions'
import { purgedAt } from '../memos/purge'
import { actionsOf, queueAction, queueEdit, queueUploads } from '../memos/queue'
import { storeMemo } from '../memos/storeMemos'
import { isLive, type MemoAction, type MemoRecord } from '../records'
import { rowsWith } from '../rowsWith'

/**
 * Recognises memos that were written here among those that a pull brought. Call it inside `changeMemos`;
 * answers their slugs.
 */
export async function adoptCreatedMemos(
  context: DataContext,
  pulled: readonly MemoRecord[],
): Promise<string[]> {
  const { memos, memo_actions } = context.database
  const sent = await memo_actions.where('sent_at').above(0).toArray()
  const creates = sent.filter(({ action }) => action === 'create')
  const adopted: string[] = []
  for (const create of creates) {
    for (const memo of pulled) {
      const isIt = memo.created_as
        ? memo.created_as === create.created_as
        : hasSentText(create, memo) && memo.created_at_long === create.memo_created_at
      // One that has its place here already was made by another create with the same text.
      if (!isIt || (await memos.where('slug').equals(memo.slug).count())) continue
      await acceptCreatedMemo(context, create, asSent(create, memo))
      adopted.push(memo.slug)
      break
    }
  }
  return adopted
}

const hasSentText = ({ content }: MemoAction, memo: MemoRecord) => memo.content === content

/** The memo as the service had it first. What others have made of it since is for the merge that follows. */
function asSent(create: MemoAction, memo: MemoRecord): MemoRecord {
  const fileIds = create.file_ids ?? []
  const isUntouched =
    isLive(memo) &&
    hasSentText(create, memo) &&
    fileIdsFingerprint(attachmentsOf(memo)) === fileIdsFingerprint(fileIds)
  if (isUntouched) return memo
  return {
    ...memo,
    ...plainFieldsOf(create),
    content: create.content ?? '',
    ...fieldsFor(fileIds),
    // That version is an older one.
    updated_at_long: (memo.updated_at_long ?? 0) - 1,
  }
}

/**
 * Gives the memo of a create its place on the service. Whatever was changed here since it was sent is queued
 * to follow. Call it inside `changeMemos`; answers null when the memo is gone.
 */
export async function acceptCreatedMemo(
  context: DataContext,
  create: MemoAction,
  created: MemoRecord,
): Promise<MemoRecord | null> {
  const { database } = context
  const { slug } = created
  await database.memo_actions.delete(create.id!)
  const memo = await database.memos.where('slug').equals(create.slug).first()
  if (!memo) return null

  const waiting = await actionsOf(context, memo.slug)
  await database.memo_actions.bulkPut(waiting.map((action) => ({ ...action, slug })))
  await database.history.where('slug').equals(memo.slug).modify({ slug })
  await database.links.where('source').equals(memo.slug).delete()
  await database.files.where('parent_slug').equals(memo.slug).delete()

  const attachments = attachmentsOf(memo)
  const hasNewFiles = fileIdsFingerprint(attachments) !== fileIdsFingerprint(create.file_ids ?? [])
  const stored: MemoRecord = {
    ...memo,
    slug,
    fake_slug: create.slug,
    ...mergePlainFields(memo, created, create),
    updated_at: created.updated_at,
    updated_at_long: created.updated_at_long,
    ...(hasNewFiles ? {} : fieldsFor([...attachmentsOf(created), ...attachments.filter(isPending)])),
  }
  const now = context.services.environment.clock.now()
  const isPurged = !isLive(memo) && memo.deleted_at_long <= purgedAt(now).deleted_at_long
  await storeMemo(context, stored)
  await relink(context, create.slug)

  if (!isLive(memo)) {
    await queueAction(context, isPurged ? 'force_delete' : 'delete', stored, {
      created_at: memo.created_at_long,
    })
  }
  const isChanged =
    memo.content !== create.content || hasNewFiles || memo.pin > 0 || havePlainFieldsChanged(memo, create)
  const hasUploads = stored.files?.some(isUploadable)
  if (isChanged || hasUploads) await setKnownVersion(database, slug, created)
  if (isChanged) await queueEdit(context, stored, memo.pin || undefined)
  else if (hasUploads) await queueUploads(context, stored)
  if (memo.created_at_long !== create.memo_created_at)
    await queueAction(context, 'edit_created_at', stored, { created_at: memo.created_at_long })
  return stored
}

/** Memos that were linked to this one while only this device knew it have its local slug in their text. */
async function relink(context: DataContext, from: string): Promise<void> {
  const { links, memos } = context.database
  const rows = await links.where('link').equals(from).toArray()
  const linking = await rowsWith(
    memos,
    'slug',
    rows.map(({ source }) => source),
  )
  for (const memo of linking.filter(isLive)) {
    const content = await withCurrentLinks(context, memo.content)
    await applyEdit(context, { memo_id: memo.id, content })
  }
}
