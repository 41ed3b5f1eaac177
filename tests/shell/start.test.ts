import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestPages, type TestPages } from '../support/pages'
import { startTestService, type TestService } from '../support/service'

let service: TestService
let pages: TestPages

beforeAll(async () => {
  service = await startTestService()
  pages = await startTestPages(service)
})
afterAll(async () => {
  await pages?.close()
  await service?.close()
})

test('without a session the home page leads to sign-in, and is remembered', async () => {
  const page = await pages.open('/#/mine?tag=x')
  await page.waitForURL('**/#/login')
  expect(await page.evaluate(() => localStorage.getItem('redirect_path_after_login'))).toBe('/mine?tag=x')
})
