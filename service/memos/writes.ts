import { isNumber, isRecord } from '@common/checks'
import { DAY_SECONDS } from '@common/durations'
import { PLAIN_FIELDS, UNSET_FIELDS, type PlainFields } from '@common/memos/plainFields'
import { tagsIn } from '@common/memos/tagRule'
import { clamp } from '@common/numbers'
import { GoneText, ServiceCode } from '@common/service/answer'
import type { Parameters } from '@common/service/signature'
import { Envelope, refuse } from '../http/answers'
import { Fields } from '../http/fields'
import type { AccountCall, Endpoints } from '../http/routes'
import { changeTime } from '../storage/changeTime'
import { momentOf } from '../time'
import { fullMemo, listMemos } from './memoJson'
import { deleteMemo, findMemo, insertMemo, updateMemo, type MemoChange, type StoredMemo } from './memoStore'

/** How far back a purge dates a deletion, so that the memo leaves the recycle bins of all devices. */
const PURGE_AGE_SECONDS = 31 * DAY_SECONDS

/** The latest year that four digits can write. */
const LATEST_MOMENT = Date.parse('9999-12-31T00:00:00Z') / 1000

/** Of those that a client names. The next pin is one heavier, and must still be a number. */
const HEAVIEST_PIN = 2 ** 31

/** More than a client sends. Everybody else waits for as long as a request takes. */
const MOST_MEMOS_AT_ONCE = 500

const showMemo = ({ backend, session }: AccountCall, slug: string) =>
  fullMemo(backend, session.account, slug, session.utc_offset)

/** The memo that the path names, if there is one that was not purged. */
export function memoOfPath({ backend, session, path }: AccountCall): StoredMemo | null {
  const memo = findMemo(backend, session.account, path.slug ?? '')
  return memo && !memo.is_purged ? memo : null
}

/** Seconds, or a text of the device's clock. */
function creationTime({ fields, session }: AccountCall): number | null {
  const time = fields.integer('created_at') ?? momentOf(fields.text('created_at'), session.utc_offset)
  return time !== null && time > 0 && time < LATEST_MOMENT ? time : null
}

/** The ids of the request's files as they are stored; null without any, a refusal for one that is not there. */
function filesOf({ backend, fields, session }: AccountCall): string | null | Envelope {
  const ids = fields.integers('file_ids')
  if (!ids) return null
  const wanted = JSON.stringify([...new Set(ids)])
  const { unknown } = backend.database.get<{ unknown: number }>(
    `SELECT count(*) AS unknown FROM json_each(?)
     WHERE value NOT IN (SELECT id FROM files WHERE account = ?)`,
    [wanted, session.account],
  )!
  return unknown ? refuse(GoneText.files) : wanted
}

/** The plain fields that a request names. Where one can't be empty, an empty text names none. */
function sentFields({ fields }: AccountCall): Partial<PlainFields> {
  const sent = PLAIN_FIELDS.filter(
    (field) => fields.text(field) || (fields.has(field) && !UNSET_FIELDS[field]),
  )
  return Object.fromEntries(sent.map((field) => [field, fields.text(field)]))
}

/** The memo that a device has sent under this name before, whatever has become of it since. */
const memoCreatedAs = ({ backend, session }: AccountCall, created_as: string) =>
  listMemos(backend, session.utc_offset, "WHERE account = ?2 AND created_as = ?3 AND created_as <> ''", [
    session.account,
    created_as,
  ])[0]

function createMemo(call: AccountCall) {
  const { backend, fields, session } = call
  const created_as = fields.text('created_as')
  const known = memoCreatedAs(call, created_as)
  // Its answer was lost, or the first request was only late.
  if (known) return known
  const files = filesOf(call)
  if (typeof files === 'object' && files) return files
  const time = changeTime(backend, 'memos', session.account)
  const slug = backend.database.write(() =>
    insertMemo(backend, session.account, {
      content: fields.text('content'),
      created_at: creationTime(call) ?? backend.now(),
      updated_at: time,
      ...sentFields(call),
      files: files ?? '[]',
      created_as,
    }),
  )
  return showMemo(call, slug)
}

/**
 * Changes a memo unless somebody changed it after the client did. `local_updated_at` tells when that was; a
 * client that has seen the newer version sends again with a later time.
 */
function editMemo(call: AccountCall) {
  const { backend, fields, session, path } = call
  const memo = findMemo(backend, session.account, path.slug ?? '')
  if (!memo) return refuse(GoneText.memo)
  const files = filesOf(call)
  if (typeof files === 'object' && files) return files

  const content = fields.has('content') ? fields.text('content') : memo.content
  const editedAt = fields.integer('local_updated_at')
  if (editedAt !== null && editedAt <= memo.updated_at) {
    // Sent again because its answer was lost: the memo holds it already.
    const isKnown = content === memo.content && (files === null || files === memo.files) && !memo.is_purged
    return isKnown ? showMemo(call, memo.slug) : refuse('Changed meanwhile', ServiceCode.writeConflict)
  }

  const change: MemoChange = { content, ...sentFields(call) }
  if (files !== null) change.files = files
  change.created_at = creationTime(call) ?? memo.created_at
  if (!memo.deleted_at) change.pin = clamp(fields.integer('pin') ?? memo.pin, 0, HEAVIEST_PIN)
  // Written after the memo was purged elsewhere: the text waits in the recycle bin instead of being lost.
  if (memo.is_purged) Object.assign(change, { is_purged: 0, deleted_at: backend.now() })
  updateMemo(backend, memo, change)
  return showMemo(call, memo.slug)
}

/**
 * Creates and changes many memos, each as a request of its own would, and answers for each like one. A slug tells which
 * memo is changed; without one it is new.
 */
function writeMemos(call: AccountCall) {
  const { memos } = call.fields.all
  const entries: unknown[] = Array.isArray(memos) ? memos : []
  const write = (entry: unknown): Envelope => {
    const fields = new Fields(isRecord(entry) ? (entry as Parameters) : {})
    const slug = fields.text('slug')
    const answer = slug ? editMemo({ ...call, fields, path: { slug } }) : createMemo({ ...call, fields })
    return answer instanceof Envelope ? answer : new Envelope(ServiceCode.ok, '', answer)
  }
  return call.backend.database.write(() => entries.slice(0, MOST_MEMOS_AT_ONCE).map(write))
}

/** Runs a change of the memo that the path names. */
const withMemo =
  (change: (call: AccountCall, memo: StoredMemo) => unknown) =>
  (call: AccountCall): unknown => {
    const memo = memoOfPath(call)
    return memo ? change(call, memo) : refuse(GoneText.memo)
  }

type BatchCode = 'deleted' | 'already_deleted' | 'not_found'

function deleteMemos({ backend, fields, session }: AccountCall) {
  const results = backend.database.write(() =>
    (fields.texts('memo_slugs') ?? []).map((slug): { slug: string; code: BatchCode } => {
      const memo = findMemo(backend, session.account, slug)
      if (!memo) return { slug, code: 'not_found' }
      if (memo.deleted_at) return { slug, code: 'already_deleted' }
      deleteMemo(backend, memo)
      return { slug, code: 'deleted' }
    }),
  )
  const slugsOf = (code: BatchCode) =>
    results.filter((result) => result.code === code).map(({ slug }) => slug)
  return {
    deleted_slugs: slugsOf('deleted'),
    already_deleted_slugs: slugsOf('already_deleted'),
    skipped_slugs: slugsOf('not_found'),
    results,
  }
}

/**
 * Erases memos for good. Their names stay, so that devices which still show them learn of it. A memo that has changed
 * after its time in `known_versions` is not what its user gave up: it stays, and the answer does not name it. Nor is a
 * live memo erased without such a time: its user may have deleted it a moment ago, or somebody may have restored it.
 */
function purgeMemos({ backend, fields, session }: AccountCall) {
  const known = isRecord(fields.all.known_versions) ? fields.all.known_versions : {}
  const deleted: string[] = []
  const skipped: string[] = []
  backend.database.write(() => {
    for (const slug of fields.texts('slugs') ?? []) {
      const memo = findMemo(backend, session.account, slug)
      if (memo && !memo.is_purged) {
        const seenAt = known[slug]
        if (isNumber(seenAt) ? seenAt < memo.updated_at : !memo.deleted_at) continue
        const deleted_at = backend.now() - PURGE_AGE_SECONDS
        updateMemo(backend, memo, { content: '', files: '[]', pin: 0, is_purged: 1, deleted_at })
        backend.database.run('DELETE FROM memo_versions WHERE memo = ?', memo.id)
        deleted.push(slug)
      } else skipped.push(slug)
    }
  })
  return { deleted_slugs: deleted, skipped_slugs: skipped }
}

const pinMemo = withMemo(({ backend, session }, memo) => {
  if (memo.pin > 0 || memo.deleted_at) return null
  const { heaviest } = backend.database.get<{ heaviest: number }>(
    'SELECT min(coalesce(max(pin), 0), ?) AS heaviest FROM memos WHERE account = ?',
    [2 * HEAVIEST_PIN, session.account],
  )!
  updateMemo(backend, memo, { pin: heaviest + 1 })
  return null
})

export const memoEndpoints: Endpoints = {
  account: {
    'GET /api/v1/memo/:slug': withMemo((call, memo) => showMemo(call, memo.slug)),

    'POST /api/v2/memo': createMemo,
    'PUT /api/v1/memo': createMemo,
    'PUT /api/v2/memo/:slug': editMemo,
    'PUT /api/v1/memo/:slug': editMemo,

    'PUT /api/v1/memo/:slug/created_at': withMemo((call, memo) => {
      const created_at = creationTime(call)
      if (created_at !== null) updateMemo(call.backend, memo, { created_at })
      return showMemo(call, memo.slug)
    }),

    'DELETE /api/v2/memo/:slug': withMemo(({ backend }, memo) => {
      if (!memo.deleted_at) deleteMemo(backend, memo)
      return null
    }),
    'PUT /api/v2/memo/batch-write': writeMemos,
    'DELETE /api/v2/memo/batch-delete': deleteMemos,
    'POST /api/v1/memo/batch_force_delete': purgeMemos,

    'POST /api/v1/memo/:slug/restore': withMemo((call, memo) => {
      if (memo.deleted_at) updateMemo(call.backend, memo, { deleted_at: 0, pin: 0 })
      return { ...showMemo(call, memo.slug), tags: tagsIn(memo.content) }
    }),

    'POST /api/v1/memo/:slug/pin': pinMemo,
    'POST /api/v1/memo/:slug/unpin': withMemo(({ backend }, memo) => {
      if (memo.pin > 0) updateMemo(backend, memo, { pin: 0 })
      return null
    }),
  },
}
