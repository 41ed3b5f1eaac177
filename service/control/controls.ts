import { findAccount, type Account } from '../accounts/accounts'
import type { Backend } from '../backend'
import { jsonResponse, type ServiceRequest, type ServiceResponse } from '../http/exchange'
import type { Mail } from '../outbox'
import type { Faults } from './faults'
import type { createRequestLog } from './requestLog'

export interface ControlParts {
  backend: Backend
  faults: Faults
  requests: ReturnType<typeof createRequestLog>
  mails: readonly Mail[]
}

export interface ControlRequest extends ControlParts {
  request: ServiceRequest
  query: URLSearchParams
  /** Sent by tests of this repository, and trusted like them. */
  body: unknown
}

/** Control requests by method and name: `'POST memos'` answers `POST /_control/memos`. What throws is a 400. */
export type Controls = Record<string, (control: ControlRequest) => unknown>

export function knownAccount(backend: Backend, email: string): Account {
  const account = findAccount(backend, email)
  if (!account) throw new Error(`There is no account for ${email}`)
  return account
}

/** Makes the function that answers the requests by which tests prepare and question the service. */
export function createControlHandler(parts: ControlParts, subjects: readonly Controls[]) {
  const actions = new Map<string, Controls[string]>()
  for (const [key, action] of subjects.flatMap((subject) => Object.entries(subject))) {
    if (actions.has(key)) throw new Error(`Two control requests claim ${key}`)
    actions.set(key, action)
  }

  return async function handleControl(request: ServiceRequest): Promise<ServiceResponse> {
    const [path = '', query = ''] = request.url.split('?', 2)
    const action = actions.get(`${request.method} ${path.split('/')[2]}`)
    if (!action) return jsonResponse({ error: 'No such control request' }, 404)
    try {
      const body: unknown = request.body.length ? JSON.parse(Buffer.from(request.body).toString()) : {}
      const answer = await action({ ...parts, request, query: new URLSearchParams(query), body })
      return jsonResponse(answer === undefined ? {} : answer)
    } catch (error) {
      return jsonResponse({ error: String(error) }, 400)
    }
  }
}
