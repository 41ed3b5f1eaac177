import { plainFieldsOf } from '@common/memos/plainFields'
import { isRecord, isText } from '@common/checks'
import { getTz } from '@common/dates'
import { servicePath } from '@web/services'
import type { DataContext } from '../context'
import { keepReplacedText } from '../history'
import { attachmentsOf, fieldsFor, isPending, uniteAttachments } from '../files/fileLists'
import { storeAgreedMemo } from './agreedMemo'
import { announceNeighbours } from './deleteMemo'
import { announceMemos } from './announce'
import { findMemo, MemoNotFound } from './editMemo'
import { actionsOf, takeBack } from './queue'
import { changeMemos } from './storeMemos'
import { memoFromService } from '../sync/serverRecords'
import type { MemoRecord } from '../records'

/** What the service answers when it has brought an earlier version of a memo back. */
const isValidRestoredMemoPayload = (payload: unknown): payload is Record<string, unknown> =>
  isRecord(payload) && isText(payload.content) && Array.isArray(payload.files)

/**
 * Takes over a version that the service has brought back. It replaces what was written here and not sent yet:
 * that is what the user asked for. The service has no version of that text, so it goes to the saved states of
 * the editor, which are offered beside the versions.
 */
export async function applyRestoredMemo(
  context: DataContext,
  slug: string,
  restored: unknown,
): Promise<MemoRecord | Error> {
  if (!isValidRestoredMemoPayload(restored)) return new Error('invalid restore payload')
  const { services } = context
  try {
    const memo = await changeMemos(context, async () => {
      const stored = await findMemo(context, null, slug)
      if (!stored) throw new MemoNotFound()
      const now = services.environment.clock.now()
      const { updated_at: before } = stored
      const isPinWaiting = (await actionsOf(context, stored.slug)).some(({ action }) => /pin$/.test(action))
      const version = memoFromService({ updated_at: before, ...restored, slug: stored.slug }, now)!
      const { content, updated_at, updated_at_long } = version
      const memo: MemoRecord = {
        ...stored,
        ...{ content, updated_at, updated_at_long },
        // One that is not uploaded yet is in no version, and would be gone.
        ...fieldsFor(uniteAttachments(attachmentsOf(version), attachmentsOf(stored).filter(isPending))),
        local_updated_at: updated_at ?? undefined,
        local_updated_at_long: updated_at_long,
        pin: isPinWaiting ? stored.pin : ((restored.pin as number | null | undefined) ?? stored.pin),
        ...plainFieldsOf(version, stored),
      }
      if (stored.content !== memo.content) await keepReplacedText(context, stored, memo.content)
      await takeBack(context, stored.slug, 'edit')
      await storeAgreedMemo(context, memo)
      return memo
    })
    await announceMemos(context, [memo.slug])
    await announceNeighbours(context, memo)
    // A sync that runs may have read the memo before, and would show its former text until the next one.
    context.requestSync()
    return memo
  } catch (error) {
    services.environment.log.error('Error in applyRestoredMemo:', error)
    return error as Error
  }
}

/** After a restore whose answer is of no use: takes over the memo as the service has it now. */
export async function refetchMemoAfterRestoreFail(
  context: DataContext,
  slug: string,
): Promise<MemoRecord | Error | null> {
  const { ApiClient, environment } = context.services
  const answer = await ApiClient.get(
    servicePath`/memo/${slug}`,
    { tz: getTz(environment.clock.now()) },
    { silent: true },
  )
  if (answer.kind !== 'done' || !isValidRestoredMemoPayload(answer.data)) return null
  return applyRestoredMemo(context, slug, answer.data)
}
