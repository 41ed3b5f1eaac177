/*
 * Tests a scheduled task's link with the request, the AI gate and the opening of links all mocked.
 * The reading of errors stays real, so the messages follow from the failures given.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openCronExecutionLink } from './links'

/**
 * `vi.mock` is moved above the imports, so the mocks its factories use must be hoisted too.
 */
const { createResponse, passAiGate, openAppLink, error } = vi.hoisted(() => ({
  createResponse: vi.fn(),
  passAiGate: vi.fn(),
  openAppLink: vi.fn(),
  error: vi.fn(),
}))
vi.mock('@web/agent', async () => ({
  ...(await vi.importActual('@web/agent/protocol/agentErrors')),
  agentResponsesApi: { createResponse },
}))
vi.mock('@web/kit', () => ({ snackbarService: { error } }))
vi.mock('@web/shell/ai', () => ({ passAiGate }))
// Texts come back as their keys, which is what the failure rows expect.
vi.mock('@web/shell/i18n', () => ({ translate: (key: string) => key }))
vi.mock('@web/shell/links', () => ({ openAppLink }))
vi.mock('@web/shell/sheets', () => ({}))

beforeEach(() => {
  // This also drops the answers set earlier, so consent is given anew below.
  vi.resetAllMocks()
  passAiGate.mockResolvedValue(true)
})

test('a task’s link runs once however often it is pressed, and never without consent', async () => {
  createResponse.mockResolvedValue({ kind: 'done', data: { conversation: { id: 'a&b' } } })
  passAiGate.mockResolvedValueOnce(false)
  await openCronExecutionLink('7')
  // The refusal above has freed the id, so the first of these runs; the second finds it in flight.
  await Promise.all([openCronExecutionLink('7'), openCronExecutionLink('7')])
  expect(createResponse).toHaveBeenCalledOnce()
  expect(openAppLink.mock.calls).toEqual([['kovra://agent?conversation_id=a%26b']])
})

test.each([
  [{ status: 409 }, 'aiMasterSwitch.cronUnavailable'],
  [{ status: 500, body: { error: { message: 'Too busy' } } }, 'Too busy'],
  [{}, 'web_app.homeNotice.link_cron_failed'],
])('a run that fails with %o says "%s"', async (failure, message) => {
  createResponse.mockResolvedValue({ kind: 'failed', ...failure })
  await openCronExecutionLink('7')
  expect(error).toHaveBeenCalledWith(message)
})
