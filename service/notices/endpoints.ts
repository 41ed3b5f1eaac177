import type { Endpoints } from '../http/routes'
import { listNotices } from './notices'

export const noticeEndpoints: Endpoints = {
  account: {
    'GET /api/v1/notification/mine': ({ backend, session }) => listNotices(backend, session.account),

    'GET /api/v1/notification/unread_preview': ({ backend, session }) => {
      const notices = listNotices(backend, session.account)
      const [latest = null] = notices
      const unread_count = notices.filter(({ readed }) => !readed).length
      return { unread_count, latest_id: latest?.id ?? null, latest }
    },

    'POST /api/v1/notification/:id/mark_as_read': ({ backend, session, path }) => {
      const values = [session.account, path.id!]
      backend.database.run('UPDATE notices SET is_read = 1 WHERE account = ? AND id = ?', values)
    },

    'POST /api/v1/notification/mark_all_as_read': ({ backend, session }) => {
      backend.database.run('UPDATE notices SET is_read = 1 WHERE account = ?', session.account)
    },

    // News from the makers of the cloud service. A service on the user's own machine has none.
    'GET /api/v1/announcement/show': () => null,
  },
}
