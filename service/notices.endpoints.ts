import type { Endpoints } from './http/routes'

/** News from the makers of the cloud service. A service on the user's own machine has none. */
export const noticeEndpoints: Endpoints = {
  account: {
    'GET /api/v1/notification/mine': () => [],
    'GET /api/v1/notification/unread_preview': () => ({ unread_count: 0, latest_id: null, latest: null }),
    'GET /api/v1/announcement/show': () => null,
  },
}
