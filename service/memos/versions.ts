import { wallClock } from '@common/dates'
import { GoneText } from '@common/service/answer'
import type { ServiceMemoVersion } from '@common/service/records'
import { listFiles } from '../files/files'
import { refuse } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { fullMemo } from './memoJson'
import { updateMemo, VERSIONS_KEPT_SECONDS, type StoredMemo } from './memoStore'
import { memoOfPath } from './writes'

interface StoredVersion {
  id: number
  content: string
  files: string
  changed: string
  written_at: number
  replaced_at: number
}

// Clients know these texts and show their own in their place.
const FILES_GONE = '历史版本中的附件已不可用'
const NOT_RESTORABLE = '该历史版本暂不可恢复'

const CHANGE_MASKS: Record<string, 1 | 2 | 3> = { content: 1, files: 2, 'content,files': 3 }

function listVersions({ backend, session }: AccountCall, memo: StoredMemo): ServiceMemoVersion[] {
  const versions = backend.database.all<StoredVersion>(
    'SELECT * FROM memo_versions WHERE memo = ? AND replaced_at >= ? ORDER BY id DESC',
    [memo.id, backend.now() - VERSIONS_KEPT_SECONDS],
  )
  return versions.map(({ id, content, files, changed, written_at, replaced_at }) => ({
    id,
    revision_id: id,
    old_value: content,
    snapshot_at: wallClock(written_at, session.utc_offset),
    created_at2: wallClock(written_at, session.utc_offset),
    replaced_at: wallClock(replaced_at, session.utc_offset),
    change_mask: CHANGE_MASKS[changed] ?? 1,
    has_file_snapshot: true,
    files: listFiles(backend, session.account, JSON.parse(files) as number[]).map((file, index) => ({
      ...file,
      index,
    })),
  }))
}

/** Brings an earlier version back. The present one stays among the versions, so this can be undone. */
function restoreVersion(call: AccountCall) {
  const { backend, path, session } = call
  const memo = memoOfPath(call)
  if (!memo) return refuse(GoneText.memo)
  const version = backend.database.get<StoredVersion>(
    'SELECT * FROM memo_versions WHERE memo = ? AND id = ?',
    [memo.id, Number(path.version)],
  )
  if (!version) return refuse(NOT_RESTORABLE)
  const files = JSON.parse(version.files) as number[]
  if (listFiles(backend, session.account, files).length < files.length) return refuse(FILES_GONE)
  updateMemo(backend, memo, { content: version.content, files: version.files })
  return fullMemo(backend, session.account, memo.slug, session.utc_offset)
}

const versionsOfPath = (call: AccountCall) => {
  const memo = memoOfPath(call)
  return memo ? listVersions(call, memo) : refuse(GoneText.memo)
}

export const versionEndpoints: Endpoints = {
  account: {
    'GET /api/v2/memo/:slug/versions': versionsOfPath,
    'GET /api/v1/memo/:slug/revisions': versionsOfPath,
    'POST /api/v2/memo/:slug/versions/:version/restore': restoreVersion,
  },
}
