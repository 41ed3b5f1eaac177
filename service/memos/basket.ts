import type { Endpoints } from '../http/routes'
import { readDocument, writeDocument } from '../storage/documents'

/** The memos that a user put aside, in their order. Of two devices the later change wins, so it is dated. */
export const basketEndpoints: Endpoints = {
  account: {
    'GET /api/v1/memo/float/list': ({ backend, session }) => {
      const basket = readDocument<string[]>(backend, session.account, 'basket')
      return { memo_slugs: basket?.value ?? [], updated_at: basket?.updated_at ?? '' }
    },
    'PUT /api/v1/memo/float/update': ({ backend, fields, session }) => {
      writeDocument(backend, session.account, 'basket', fields.texts('memo_slugs') ?? [])
      return null
    },
  },
}
