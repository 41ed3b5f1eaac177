import { expect, vi } from 'vitest'
import { consentToAi } from './ai'
import type { TestService } from './service'

/** The account has agreed to AI and set its agent up, which answers without pauses. Call it before its page opens. */
export async function setUpAgent(service: TestService, email: string): Promise<void> {
  await consentToAi(service, email)
  await service.setAiPace(email, 0)
  const { access_token } = await service.signIn(email)
  const initialize = () => service.call('POST', '/api/v1/agent/initialize', {}, access_token)
  await vi.waitFor(
    async () => expect(await initialize()).toMatchObject({ data: { initialized: true } }),
    20_000,
  )
}
