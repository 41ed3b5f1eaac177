/**
 * What a journey in the real client begins with. Both end with the case.
 *
 *     const service = await serviceWith({ email: ANA })
 *     const { desktop, page } = await openClientAs(service, ANA)
 */
import { onTestFinished } from 'vitest'
import { signInDesktop, startDesktop } from './desktop'
import { until } from './processes'
import { startTestService, type TestService } from './service'
import type { Page } from './webDriver'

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

/** Clicks the button or menu item that holds this text, once it is there. */
export const choose = (page: Page, label: string) =>
  until(`"${label}"`, () =>
    page.run((wanted) => {
      const controls = [...document.querySelectorAll<HTMLElement>('button, [role=menuitem]')]
      const control = controls.findLast(({ textContent }) => textContent.includes(wanted))
      control?.click()
      return !!control
    }, label),
  )
