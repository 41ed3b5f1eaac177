/** What the service answers, checked once and turned into records of the local database. */
import { isNumber, isRecord, isText } from '@common/checks'
import { formatDateStringToSeconds } from '@common/dates'
import { collectRemoteFileIds } from '../files/fileLists'
import type { MemoFile, MemoRecord, TagInfo } from '../records'
import { tagsIn } from '@common/memos/tagRule'

/**
 * A memo as the service holds it, or null for anything else. The service writes its dates as a clock on
 * the wall here shows them now, so they must be read at once and kept as seconds.
 */
export function memoFromService(answer: unknown, now: number): MemoRecord | null {
  if (!isRecord(answer) || !isText(answer.slug) || !answer.slug) return null
  // A memo may be nothing but its attachments.
  const content = answer.content === null ? '' : answer.content
  if (!isText(content)) return null
  const { linked_memos: _linked, backlinked_memos: _backlinked, ...fields } = answer
  const secondsOf = (text: unknown) => (isText(text) && text ? formatDateStringToSeconds(text, now) || 0 : 0)
  const files = filesFromService(answer.files)
  const created = secondsOf(answer.created_at)
  const updated = secondsOf(answer.updated_at) || created
  return {
    ...fields,
    slug: answer.slug,
    content,
    tags: tagsIn(content),
    created_at: isText(answer.created_at) ? answer.created_at : '',
    created_at_long: created,
    updated_at: isText(answer.updated_at) ? answer.updated_at : null,
    updated_at_long: updated,
    local_updated_at: isText(answer.updated_at) ? answer.updated_at : undefined,
    local_updated_at_long: updated,
    deleted_at: isText(answer.deleted_at) && answer.deleted_at ? answer.deleted_at : null,
    deleted_at_long: secondsOf(answer.deleted_at),
    pin: Number(answer.pin) || 0,
    files,
    file_ids: collectRemoteFileIds(files),
  }
}

/** The files of an answer; an entry without an id or type is none. */
export const filesFromService = (files: unknown): MemoFile[] =>
  Array.isArray(files) ? files.filter(isFileRecord) : []

const isFileRecord = (file: unknown): file is MemoFile =>
  isRecord(file) && isNumber(file.id) && file.id > 0 && isText(file.type)

export function tagFromService(answer: unknown, now: number): TagInfo | null {
  if (!isRecord(answer) || !isNumber(answer.id) || !isText(answer.name)) return null
  const updated = isText(answer.updated_at) ? formatDateStringToSeconds(answer.updated_at, now) : 0
  const old_names = Array.isArray(answer.old_names) ? answer.old_names.filter(isText) : []
  return { ...(answer as unknown as TagInfo), old_names, updated_at_long: updated || 0 }
}
