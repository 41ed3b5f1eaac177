import { clamp } from '@common/numbers'
import { JsonText } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { closeChanges } from '../storage/changeTime'
import { memoListJson } from './memoJson'

const PAGE = 200
const LARGEST_PAGE = 1000
/** Enough for the first screens while the whole of a large account is still on its way. */
const FIRST_SCREEN = 100

export const pageSize = ({ fields }: AccountCall) => clamp(fields.integer('limit') ?? PAGE, 1, LARGEST_PAGE)

export const pullEndpoints: Endpoints = {
  account: {
    /** What changed after a memo, deleted memos included, oldest change first. */
    'GET /api/v1/memo/updated': (call) => {
      const { backend, fields, session } = call
      closeChanges(backend, 'memos', session.account)
      return new JsonText(
        memoListJson(
          backend,
          session.utc_offset,
          'WHERE account = ?2 AND (updated_at, slug) > (?3, ?4) ORDER BY updated_at, slug LIMIT ?5',
          [
            session.account,
            fields.integer('latest_updated_at') ?? 0,
            fields.text('latest_slug'),
            pageSize(call),
          ],
        ),
      )
    },

    'GET /api/v1/memo/latest_updated_desc': ({ backend, session }) =>
      new JsonText(
        memoListJson(
          backend,
          session.utc_offset,
          'WHERE account = ?2 AND deleted_at = 0 ORDER BY updated_at DESC, slug DESC LIMIT ?3',
          [session.account, FIRST_SCREEN],
        ),
      ),
  },
}
