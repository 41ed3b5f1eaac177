/** The local service plays the support service too, which has a signature of its own. */
import { SUPPORT_APP_ID } from '@common/service/support'
import supportTexts from '@common/texts/supportService'
import { refuse } from '../http/answers'
import type { Endpoints } from '../http/routes'
import { lendCredentials, receiveAttachment, uploaderOf } from './attachments'
import { forClient, forUser } from './callers'
import { findDocument, listCategories, searchDocuments } from './help'
import { answerTicket, createTicket, listTickets, showTicket, solveTicket } from './tickets'

/**
 * One constant keys both tables below, because the check in `uploads` and the handler in `bare`
 * must stand for the same route.
 */
const UPLOAD = `PUT /support-files/${SUPPORT_APP_ID}/:day/:random/:name`

/**
 * Handlers in `forUser` need the client's signature and a signed-in user, those in `forClient` the
 * signature alone. The upload has neither wrapper: its request carries lent credentials, which
 * name the account, and `receiveAttachment` looks them up itself as well.
 */
export const supportEndpoints: Endpoints = {
  uploads: { [UPLOAD]: (call) => uploaderOf(call) !== null },
  bare: {
    'POST /api/v1/sdk/feedback/create': forUser(createTicket),
    'POST /api/v1/sdk/feedback/chat': forUser(answerTicket),
    'POST /api/v1/sdk/feedback/detail': forUser(showTicket),
    'POST /api/v1/sdk/feedback/list': forUser(listTickets),
    'POST /api/v1/sdk/feedback/solved': forUser(solveTicket),

    'POST /api/v1/sdk/aliyun/getoss': forUser(lendCredentials),
    [UPLOAD]: receiveAttachment,

    'POST /api/v1/sdk/doc/list': forClient(({ language }) => ({ category_list: listCategories(language) })),
    'POST /api/v1/sdk/doc/detail': forClient(({ fields, language }) => {
      // Documents of both languages are looked through, so an id from the category that is not in
      // the reader's language opens too. A null or unknown id ends in the refusal.
      const detail = findDocument(fields.integer('doc_id'))
      return detail ? { detail } : refuse(supportTexts.texts.noDocument[language])
    }),
    'POST /api/v1/sdk/doc/search': forClient(({ fields, language }) => ({
      doc_list: searchDocuments(fields.text('keyword'), language),
    })),
    // Nobody here would read the count.
    'POST /api/v1/sdk/doc/feedback': forClient(() => null),
  },
}
