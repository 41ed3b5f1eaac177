import { textDigest } from '@common/service/signature'
import { servicePath } from '../api/addresses'
import type { ApiClient, Method } from '../api/apiClient'
import type { Outcome } from '../api/outcome'

/** The places where insights begin, and their templates. */
export function createInsightV2Api({ callInsightV2 }: ApiClient) {
  /** Sends a digest of the whole request along, so that the service knows a body that was changed on its way. */
  function hashedWrite(method: Method, target: string, body?: object): Promise<Outcome> {
    const rawBody = body ? JSON.stringify(body) : ''
    const request_hash = textDigest([method, `/api/v2${target}`, rawBody].join('\n'))
    return callInsightV2(method, target, { request_hash }, { rawBody })
  }

  return {
    async getInsightHome(): Promise<Outcome<unknown[]>> {
      const outcome = await callInsightV2<unknown[]>('GET', '/memo/insight/home')
      return outcome.kind === 'done' && !Array.isArray(outcome.data) ? { ...outcome, data: [] } : outcome
    },
    createInsightTemplate: (template: object = {}) =>
      hashedWrite('POST', '/memo/insight/templates', template),
    updateInsightTemplate: (id: string | number, template: object = {}) =>
      hashedWrite('PUT', servicePath`/memo/insight/templates/${id}`, template),
    updateTemplateScope: (id: string | number, scope: object = {}) =>
      hashedWrite('PUT', servicePath`/memo/insight/templates/${id}/scope`, scope),
    deleteInsightTemplate: (id: string | number) =>
      hashedWrite('DELETE', servicePath`/memo/insight/templates/${id}`),
  }
}
