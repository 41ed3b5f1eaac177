/**
 * What a journey in the real client begins with. Both end with the case.
 *
 *     const service = await serviceWith({ email: ANA })
 *     const { desktop, page } = await openClientAs(service, ANA)
 */
import { onTestFinished } from 'vitest'
import { signInDesktop, startDesktop } from './desktop'
import { startTestService, type TestService } from './service'

export async function serviceWith(
  ...accounts: Parameters<TestService['addAccount']>[0][]
): Promise<TestService> {
  const service = await startTestService()
  onTestFinished(() => service.close())
  for (const account of accounts) await service.addAccount(account)
  return service
}

export async function openClientAs(service: TestService, email: string, environment?: NodeJS.ProcessEnv) {
  const desktop = await startDesktop({ service, environment })
  onTestFinished(() => desktop.stop())
  return { desktop, page: await signInDesktop(desktop, service, email) }
}
