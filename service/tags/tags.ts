import { wallClock } from '@common/dates'
import { tagsIn } from '@common/memos/tagRule'
import type { ServiceTag } from '@common/service/records'
import type { Backend } from '../backend'
import type { AccountCall, Endpoints } from '../http/routes'
import { deleteMemo, type StoredMemo } from '../memos/memoStore'
import { pageSize } from '../memos/pulls'
import { changeTime, closeChanges } from '../storage/changeTime'
import { freshId } from '../storage/freshId'

/** What is kept about a tag beyond its use. Names are paths as memos hold them: "&" is written "&amp;". */
interface StoredTag {
  id: number
  account: number
  name: string
  icon: string | null
  pin: 0 | 1
  position: number
  /** As JSON, each with the client that gave it up. A name is a former one of at most one tag. */
  old_names: string
  updated_at: number
  /** 0 while the tag is there. */
  deleted_at: number
}

const oldNamesOf = ({ old_names }: StoredTag) => new Map(JSON.parse(old_names) as [string, string][])

const toRecord = (tag: StoredTag, utcOffset: number): ServiceTag => ({
  id: tag.id,
  name: tag.name,
  icon_type: tag.icon === null ? null : 'emoji',
  icon_value: tag.icon ?? -1,
  pin: tag.pin,
  order: tag.position,
  updated_at: wallClock(tag.updated_at, utcOffset),
  deleted_at: tag.deleted_at ? wallClock(tag.deleted_at, utcOffset) : null,
})

function findTag({ database }: Backend, account: number, name: string): StoredTag | null {
  return database.get<StoredTag>('SELECT * FROM tags WHERE account = ? AND name = ?', [account, name])
}

/** Changes a tag, and makes it when it is not known yet. */
function saveTag(
  { backend, session }: AccountCall,
  name: string,
  change: Partial<Pick<StoredTag, 'icon' | 'pin'>>,
): ServiceTag {
  const { database } = backend
  const known = findTag(backend, session.account, name)
  const { icon, pin } = { icon: known?.icon ?? null, pin: known?.pin ?? 0, ...change }
  database.run(
    `INSERT INTO tags (id, account, name, icon, pin, updated_at) VALUES (?, ?, ?, ?, ?, ?)
     ON CONFLICT (account, name) DO UPDATE
     SET icon = excluded.icon, pin = excluded.pin, updated_at = excluded.updated_at, deleted_at = 0`,
    [
      freshId(backend, 'tags'),
      session.account,
      name,
      icon,
      pin,
      changeTime(backend, 'tags', session.account),
    ],
  )
  return toRecord(findTag(backend, session.account, name)!, session.utc_offset)
}

/**
 * Gives a tag and those below it another name. The memos are rewritten by the client, which sends them like
 * any edit. Where the new name is taken, the tag that has it stays and the old one goes.
 */
function renameTag(call: AccountCall): ServiceTag {
  const { backend, fields, path, session } = call
  const { database } = backend
  const id = Number(path.id ?? 0)
  const byId = database.get<StoredTag>('SELECT * FROM tags WHERE account = ? AND id = ? AND deleted_at = 0', [
    session.account,
    id,
  ])
  const from = byId?.name ?? fields.text('old_tag_name')
  const to = fields.text('name')
  return database.write(() => {
    // A tag that moves below itself, or up again, can take the name of one that moves along: that one goes first.
    const below = database.all<StoredTag>(
      `SELECT * FROM tags WHERE account = ? AND deleted_at = 0 AND (name = ? OR instr(name, ?) = 1)
       ORDER BY length(name) ${to.length > from.length ? 'DESC' : 'ASC'}`,
      [session.account, from, `${from}/`],
    )
    const time = changeTime(backend, 'tags', session.account)
    for (const tag of from && from !== to ? below : []) {
      const name = to + tag.name.slice(from.length)
      const taken = findTag(backend, session.account, name)
      if (taken && !taken.deleted_at)
        database.run('UPDATE tags SET deleted_at = ?, updated_at = ?, pin = 0, icon = NULL WHERE id = ?', [
          time,
          time,
          tag.id,
        ])
      else {
        if (taken) database.run('DELETE FROM tags WHERE id = ?', taken.id)
        database.run('UPDATE tags SET name = ?, updated_at = ? WHERE id = ?', [name, time, tag.id])
      }
    }
    saveTag(call, to, {})
    if (from && from !== to) passNamesOn(call, from, to)
    const renamed = toRecord(findTag(backend, session.account, to)!, session.utc_offset)
    const position = fields.integer('order')
    if (!position) return renamed
    database.run('UPDATE tags SET position = ? WHERE id = ?', [position, renamed.id])
    return { ...renamed, order: position }
  })
}

/** So that devices which know a tag by an old name find the new one, however often it was renamed meanwhile. */
function passNamesOn({ backend, fields, session }: AccountCall, from: string, to: string): void {
  const { database } = backend
  const tags = database.all<StoredTag>('SELECT * FROM tags WHERE account = ?', session.account)
  const both = tags.filter(({ name }) => name === from || name === to)
  // Where the client knew the tag by another name, this one is news to it too.
  const renamer = from === fields.text('old_tag_name') ? fields.text('renamer') : ''
  const passed = new Map(both.flatMap((tag) => [...oldNamesOf(tag)])).set(from, renamer)
  passed.delete(to)
  // Moved below itself, the tag is still there: who writes its name means it.
  if (to.startsWith(`${from}/`)) passed.delete(from)
  for (const tag of tags) {
    const others = [...oldNamesOf(tag)].filter(([name]) => name !== to && !passed.has(name))
    const names = JSON.stringify(tag.name === to ? [...passed] : others)
    if (names !== tag.old_names) database.run('UPDATE tags SET old_names = ? WHERE id = ?', [names, tag.id])
  }
}

/** Puts all memos with a tag, or one below it, into the recycle bin. */
function deleteMemosOfTag({ backend, fields, session }: AccountCall) {
  const tag = fields.text('tag')
  const candidates = backend.database.all<StoredMemo>(
    "SELECT * FROM memos WHERE account = ? AND deleted_at = 0 AND instr(content, '#') > 0",
    session.account,
  )
  // Tags are read with their parents, so a memo with "a/b" also carries "a".
  const tagged = candidates.filter(({ content }) => tagsIn(content).includes(tag))
  backend.database.write(() => tagged.forEach((memo) => deleteMemo(backend, memo)))
  return { delete_num: tagged.length }
}

export const tagEndpoints: Endpoints = {
  account: {
    'GET /api/v1/tag/updated': (call) => {
      const { backend, fields, session } = call
      const asking = fields.text('renamer')
      closeChanges(backend, 'tags', session.account)
      return backend.database
        .all<StoredTag>(
          `SELECT * FROM tags WHERE account = ? AND (updated_at, id) > (?, ?) ORDER BY updated_at, id LIMIT ?`,
          [
            session.account,
            fields.integer('latest_updated_at') ?? 0,
            fields.integer('latest_id') ?? 0,
            pageSize(call),
          ],
        )
        .map((tag) => ({
          ...toRecord(tag, session.utc_offset),
          // What a client did itself is no news to it, and the name may mean another tag there by now.
          old_names: [...oldNamesOf(tag)]
            .filter(([, renamer]) => !renamer || renamer !== asking)
            .map(([name]) => name),
        }))
    },

    'POST /api/v1/tag/pin': (call) => saveTag(call, call.fields.text('tag'), { pin: 1 }),
    'POST /api/v1/tag/unpin': (call) => saveTag(call, call.fields.text('tag'), { pin: 0 }),
    'POST /api/v1/tag/icon': (call) => {
      const isEmoji = call.fields.text('icon_type') === 'emoji'
      return saveTag(call, call.fields.text('tag'), { icon: isEmoji ? call.fields.text('icon_value') : null })
    },

    'PUT /api/v1/tag/:id': renameTag,
    // A client that knows no id sends none.
    'PUT /api/v1/tag': renameTag,
    'PUT /api/v1/tag/memo/delete': deleteMemosOfTag,
  },
}
