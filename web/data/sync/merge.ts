/**
 * Brings one memo from the service together with the row here. A pure function: it is given what is
 * here, what came, and what both last agreed on, and says what to store.
 *
 * Text. Where it was not changed here, the service's stands. Where it was, it stands as long as it was
 * written over the version that came. Where one side only changed tags, or linked a memo, the other
 * side's text gets that too. What was written here with a connection came after the rest, however late we hear of that:
 * both stand, if they have places of their own. Otherwise two people, or one person on two devices, wrote
 * different things: the memo shows the service's text and the one from here goes into a memo of its own. So it does when
 * somebody else deleted the memo without having seen it.
 *
 * Everything else (deletion, pin, creation time) stands as it is here while a change of it waits, because
 * the push that follows brings it to the service.
 *
 * No clock decides anything: clocks of devices disagree.
 */
import {
  attachmentsOf,
  fieldsFor,
  haveSameWriting,
  idOf,
  isPending,
  uniteAttachments,
  type Attachment,
} from '../files/fileLists'
import { havePlainFieldsChanged, mergePlainFields } from '@common/memos/plainFields'
import { hasNewWords, uniteTexts, withTagsOf } from './uniteTexts'
import { uniteWords } from './uniteWords'
import { isKnownContent, isKnownAttachments } from '../memos/knownVersions'
import {
  isLive,
  type ContentHistory,
  type MemoAction,
  type MemoActionKind,
  type MemoRecord,
} from '../records'

export interface MergeInput {
  local: MemoRecord
  remote: MemoRecord
  queued: readonly MemoAction[]
  /** The service's versions that the text here takes into account; see `knownVersions.ts`. */
  known: readonly ContentHistory[]
}

export interface Merged {
  memo: MemoRecord
  /** Something here still has to get to the service. */
  isAhead: boolean
  /** An edit has to be queued although none was: the service lacks attachments. */
  needsEdit: boolean
  /** The memo was to be erased here, but what came is not what the user gave up: it only goes to the bin. */
  isPurgeOutdated: boolean
  path: MergePath
  /** What the copy holds besides the text, with the path "CREATE_COPY". */
  copiedFiles: readonly Attachment[]
}

export type MergePath =
  /** Nothing was changed here. */
  | 'SERVICE'
  /** The text was not changed here, only what is attached. */
  | 'TEXT_UNTOUCHED'
  | 'TEXT_EQUAL'
  /** From here on the text here stands, for different reasons. */
  | 'STALE_RESTORE'
  | 'HISTORY_MATCH'
  /** At least one side changed only tags or links to memos, or each wrote in a place of its own. */
  | 'UNITED'
  /** The text from here has lost its place and needs a memo of its own. */
  | 'CREATE_COPY'

const LOCAL_TEXT_STANDS: readonly MergePath[] = ['STALE_RESTORE', 'HISTORY_MATCH']

export function mergeMemo({ local, remote, queued, known }: MergeInput): Merged {
  const waits = (...kinds: MemoActionKind[]) => queued.some(({ action }) => kinds.includes(action))
  // The service refuses to restore it, and then it is written anew from what is here.
  if (waits('restore') && isErased(remote))
    return {
      memo: local,
      isAhead: true,
      needsEdit: false,
      isPurgeOutdated: false,
      path: 'SERVICE',
      copiedFiles: [],
    }
  const [ours, theirs] = [attachmentsOf(local), attachmentsOf(remote)]
  const { edit, confirmed, isTextOurs, areFilesOurs, isAhead } = findOwnWork({ local, queued, known })
  const base = confirmed[0]?.content
  const united =
    edit && isTextOurs
      ? unite(lastCommon(base, remote.content, known), local.content, remote.content, edit)
      : null
  /** Somebody deleted the memo elsewhere who can't have known what was written or attached here. */
  const isLeftBehind =
    isLive(local) &&
    !isLive(remote) &&
    !waits('restore') &&
    ((isTextOurs && local.content !== remote.content && isWriting(edit, base, local.content)) ||
      ours.some((file) => isPending(file) || (areFilesOurs && !theirs.some(isSameAs(file)))))
  const isGone = isErased(remote) || isLeftBehind
  const path = !isAhead
    ? 'SERVICE'
    : isGone
      ? 'CREATE_COPY'
      : pathOf({ local, remote, known, isTextOurs, united })
  const isCopied = path === 'CREATE_COPY'
  // What was attached here is kept also where the text is not, and goes with the text when the memo is gone.
  const staying = ours.filter((file) => (isCopied ? !isGone : isPending(file)))
  const attachments =
    isAhead && !isCopied
      ? mergeAttachments(ours, theirs, { areFilesOurs, areTheirsKnown: isKnownAttachments(known, theirs) })
      : uniteAttachments(theirs, staying)

  const memo: MemoRecord = {
    ...remote,
    id: local.id,
    fake_slug: local.fake_slug,
    is_first_screen_data: local.is_first_screen_data,
    ...fieldsFor(attachments),
  }
  if (LOCAL_TEXT_STANDS.includes(path)) Object.assign(memo, { content: local.content, tags: local.tags })
  if (path === 'UNITED') memo.content = united!
  if (isAhead && !isCopied) Object.assign(memo, mergePlainFields(local, remote, confirmed[0]))
  const isPurgeOutdated = waits('force_delete') && !isErased(remote) && isNews(local, remote)
  if (isPurgeOutdated && isLive(remote))
    Object.assign(memo, { deleted_at: remote.updated_at, deleted_at_long: remote.updated_at_long })
  else if (waits('delete', 'restore') || (waits('force_delete') && !isPurgeOutdated))
    Object.assign(memo, { deleted_at: local.deleted_at, deleted_at_long: local.deleted_at_long })
  if (waits('edit_created_at'))
    Object.assign(memo, { created_at: local.created_at, created_at_long: local.created_at_long })
  if (waits('pin', 'unpin') || edit?.pin !== undefined) memo.pin = local.pin
  if (!isLive(memo)) memo.pin = 0
  if ((local.local_updated_at_long ?? 0) > (remote.updated_at_long ?? 0))
    Object.assign(memo, {
      local_updated_at: local.local_updated_at,
      local_updated_at_long: local.local_updated_at_long,
    })

  return {
    memo,
    isAhead: isAhead && !isCopied,
    needsEdit: isCopied && attachments.length > theirs.length,
    isPurgeOutdated,
    path,
    copiedFiles: isGone ? ours : [],
  }
}

const isSameAs = (file: Attachment) => (other: Attachment) => idOf(other) === idOf(file)

/** A command changes many memos, and a deletion takes what it did along. What else was done here is somebody's writing. */
const isWriting = (edit: MemoAction | undefined, base: string | undefined, content: string): boolean =>
  !edit?.is_of_many || base === undefined || hasNewWords(base, content)

/**
 * What of a memo is on this device alone. Whoever learns that the service has it no more asks this too, so that every
 * way to that news keeps the same.
 */
export function findOwnWork({ local, queued, known }: Omit<MergeInput, 'remote'>) {
  const edit = queued.find(({ action }) => action === 'edit')
  const confirmed = known.filter(({ is_sent }) => !is_sent)
  const isTextOurs = !isKnownContent(confirmed, local.content)
  const areFilesOurs = !isKnownAttachments(confirmed, attachmentsOf(local))
  // Without an edit in the queue a change may still be here alone: the service refused it for good.
  const isRefused =
    known.length > 0 && (isTextOurs || areFilesOurs || havePlainFieldsChanged(local, confirmed[0]))
  const isAhead = !!edit || isRefused
  return { edit, confirmed, isTextOurs, areFilesOurs, isAhead }
}

/** What the service keeps of a memo that was deleted for good. */
export const isErased = (remote: MemoRecord): boolean =>
  !isLive(remote) && !remote.content && !remote.files?.length

/** Whether somebody wrote or restored the memo after it was last read here. */
const isNews = (local: MemoRecord, remote: MemoRecord): boolean =>
  remote.updated_at_long !== local.updated_at_long && (isLive(remote) || !haveSameWriting(remote, local))

interface Texts extends Omit<MergeInput, 'queued'> {
  isTextOurs: boolean
  united: string | null
}

function pathOf({ local, remote, known, isTextOurs, united }: Texts): MergePath {
  if (local.content === remote.content) return 'TEXT_EQUAL'
  // Asked first: who took an edit back whose answer had got lost must not get it again.
  if (isKnownContent(known, remote.content)) return 'HISTORY_MATCH'
  if (!isTextOurs) return 'TEXT_UNTOUCHED'
  if (isIncompleteRestoreMemo(local) && isLive(remote)) return 'STALE_RESTORE'
  if (united !== null) return 'UNITED'
  return 'CREATE_COPY'
}

/** A restore that an earlier version of the client applied here and never heard confirmed. */
const isIncompleteRestoreMemo = (memo: MemoRecord): boolean => !!memo.deleted_at && isLive(memo)

// A tag ends where markup begins: otherwise all text behind it would count as tag.
const withoutTags = (content: string) => content.replace(/#[^\s<#]+/g, '').trim()
const areEqualWithoutTags = (ours: string, theirs: string) => withoutTags(ours) === withoutTags(theirs)

/** What was sent without an answer has arrived where the others have all of it: both went on from there. */
function lastCommon(base: string | undefined, theirs: string, known: readonly ContentHistory[]) {
  const sent = known.findLast(({ is_sent }) => is_sent)?.content
  const isThere = base !== undefined && sent !== undefined && uniteWords(base, sent, theirs) === theirs
  return isThere ? sent : base
}

const unite = (base: string | undefined, ours: string, theirs: string, { is_online }: MemoAction) =>
  uniteTexts(base, ours, theirs) ??
  (areEqualWithoutTags(ours, theirs) ? withTagsOf(ours, base ?? '', theirs) : null) ??
  (is_online && base !== undefined ? uniteWords(base, ours, theirs) : null)

/** What was attached or taken away on one side stays so; where both sides changed, nothing goes. */
function mergeAttachments(
  ours: readonly Attachment[],
  theirs: readonly Attachment[],
  { areFilesOurs, areTheirsKnown }: { areFilesOurs: boolean; areTheirsKnown: boolean },
): Attachment[] {
  if (!areTheirsKnown && !areFilesOurs) return uniteAttachments(theirs, ours.filter(isPending))
  // The service's records have addresses that are valid for longer.
  const fresh = new Map(theirs.map((attachment) => [idOf(attachment), attachment]))
  const refreshed = ours.map((attachment) => fresh.get(idOf(attachment)) ?? attachment)
  return areTheirsKnown ? refreshed : uniteAttachments(theirs, refreshed)
}
