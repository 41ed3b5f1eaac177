import { consentToAi } from './ai'
import { until } from './processes'
import type { TestService } from './service'

/** The account has agreed to AI and set its agent up, which answers without pauses. Call it before its page opens. */
export async function setUpAgent(service: TestService, email: string): Promise<void> {
  await consentToAi(service, email)
  await service.setAiPace(email, 0)
  const { access_token } = await service.signIn(email)
  await until('the agent', async () => {
    const path = '/api/v1/agent/initialize'
    const { data } = await service.call<{ initialized?: boolean } | null>('POST', path, {}, access_token)
    return data?.initialized
  })
}
