import type { Release } from '@common/host/updates'
import { applicationVersion } from '@common/versions'
import { RawAnswer } from '../http/answers'
import type { Endpoints } from '../http/routes'
import { announcements } from './releases'

export const releaseEndpoints: Endpoints = {
  visitor: {
    'GET /api/v1/electron/latest': ({ backend }): Release => ({
      version: applicationVersion,
      isFullUpdate: true,
      releaseNotes: {},
      url: `${backend.address}/releases`,
      ...announcements.get(backend)?.release,
    }),
  },
  bare: {
    'GET /releases/:file': ({ backend, path }) => {
      const body = announcements.get(backend)?.files.get(path.file!)
      const headers = { 'content-type': 'application/octet-stream' }
      return new RawAnswer({ status: body ? 200 : 404, headers, body: body ?? '' })
    },
  },
}
