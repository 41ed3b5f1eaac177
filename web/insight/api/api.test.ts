/*
 * Checks that template writes carry a digest of their request, and that the normalizers bring
 * differing answers into one shape. The first test sends real calls to a scripted service and
 * looks at what it recorded; the second calls plain functions and needs no services.
 */
import { expect, test } from 'vitest'
import { textDigest } from '@common/service/signature'
import { createServices, usePageServices } from '@web/services'
import { ScriptedService, SimulatedBrowser, createTestPage } from '@web/services/testing'
import { isInsightInProgress, normalizeInsightHistory, normalizeInsightTask } from './insightTasks'
import { deleteInsightTemplate, updateTemplateScope } from './insightTemplates'

test('a template travels with a digest of the whole request', async () => {
  const service = new ScriptedService()
  usePageServices(
    createServices(new SimulatedBrowser({ fetch: service.fetch }).openWindow(), createTestPage()),
  )
  await updateTemplateScope(7, { date_range: 'all', tag_range: 'include', tags: ['茶'] })
  await deleteInsightTemplate(7)
  // The digest is taken over the exact JSON text, so the keys here stand in the order of the
  // object passed above.
  const body = '{"date_range":"all","tag_range":"include","tags":["茶"]}'
  expect(service.requests.map(({ parameters }) => parameters)).toMatchObject([
    { request_hash: textDigest(`PUT\n/api/v2/memo/insight/templates/7/scope\n${body}`), tags: ['茶'] },
    { request_hash: 'cb9bd5e3e11cae35be76668e2d4f723468941d022de4a96b5af8234c83d74cf4' },
  ])
})

test('insight tasks read the same in all forms that the service gave them', () => {
  expect(
    normalizeInsightTask({ id: 3, view_status: 'unviewed', viewed: true, template_title: 'Year' }),
  ).toMatchObject({ task_id: '3', viewed: false, status: 'completed', template_name: 'Year', title: '' })
  // Page 1 at the default size covers 20 of 30 entries, so more must follow though the answer has
  // no flag for it.
  expect(normalizeInsightHistory({ items: [{ id: 1 }], total: 30 })).toMatchObject({
    has_more: true,
    page: 1,
  })
  expect(normalizeInsightHistory(null)).toEqual({ history: [], has_more: false, page: 1, total: 0 })
  expect(isInsightInProgress({ kind: 'refused', code: -32, message: '', data: null })).toBe(true)
})
