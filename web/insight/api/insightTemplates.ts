/*
 * Reads the groups of the insight home, and creates, changes and deletes templates. The writes all
 * pass through one helper, which turns the body into text once, digests it with the method and
 * path, and hands text and digest to the client. Reading sends no digest.
 */
import type { InsightHomeGroup, PerspectiveTexts } from '@common/insight/records'
import { requestHash } from '@common/insight/requestHash'
import type { InsightScope } from '@common/insight/scope'
import { ApiClient, servicePath, type Method, type Outcome } from '@web/services'

type Perspective = PerspectiveTexts & { scope: InsightScope }

/** Sends a digest of the whole request along, so that the service knows a body that was changed on its way. */
function hashedWrite<Data>(
  method: Method,
  target: string,
  body?: object,
  { silent = false } = {},
): Promise<Outcome<Data>> {
  // The text that is digested is the text that is sent; serializing the body a second time could
  // break the match.
  const rawBody = body ? JSON.stringify(body) : ''
  // The digest covers the path with its prefix, while the client is given the target without it.
  const request_hash = requestHash(method, `/api/v2${target}`, rawBody)
  return ApiClient.callInsightV2<Data>(method, target, { request_hash }, { rawBody, silent })
}

export async function getInsightHome({ silent = false } = {}): Promise<Outcome<InsightHomeGroup[]>> {
  const outcome = await ApiClient.callInsightV2<InsightHomeGroup[]>(
    'GET',
    '/memo/insight/home',
    {},
    { silent },
  )
  // A successful answer that isn't a list becomes an empty one, so callers can loop over it; other
  // outcomes pass unchanged.
  return outcome.kind === 'done' && !Array.isArray(outcome.data) ? { ...outcome, data: [] } : outcome
}

export const createInsightTemplate = (perspective: Perspective) =>
  hashedWrite<{ id?: number } | null>('POST', '/memo/insight/templates', perspective)

export const updateInsightTemplate = (id: number, perspective: Perspective) =>
  hashedWrite('PUT', servicePath`/memo/insight/templates/${id}`, perspective)

export const updateTemplateScope = (id: number, scope: InsightScope, options?: { silent: boolean }) =>
  hashedWrite('PUT', servicePath`/memo/insight/templates/${id}/scope`, scope, options)

export const deleteInsightTemplate = (id: number) =>
  hashedWrite('DELETE', servicePath`/memo/insight/templates/${id}`)
