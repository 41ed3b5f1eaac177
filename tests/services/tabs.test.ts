/** Two tabs of one session: what only a real browser's locks, storage events and timers can show. */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { pages, service, setUpServiceAndPages } from '../support/journey'

const EMAIL = 'ana@example.org'

setUpServiceAndPages()
beforeAll(async () => {
  await service.addAccount({ email: EMAIL, name: 'Ana' })
})

const storedToken = (page: Page) =>
  page.evaluate(
    () => (JSON.parse(localStorage.getItem('kovra_auth') ?? '{}') as { access_token?: string }).access_token,
  )

test('two tabs renew their session once', async () => {
  const { access_token, refresh_token } = await service.signIn(EMAIL)
  const one = await pages.open(`/?token=${access_token}#/mine`)
  await expect.poll(() => storedToken(one)).toBe(access_token)
  expect(one.url()).not.toContain(access_token)

  await one.evaluate((refreshToken) => {
    const record = JSON.parse(localStorage.getItem('kovra_auth')!) as object
    const soon = Math.floor(Date.now() / 1000) + 100
    const full = { ...record, refresh_token: refreshToken, access_expires_at: soon }
    localStorage.setItem('kovra_auth', JSON.stringify(full))
  }, refresh_token)
  const two = await one.context().newPage()
  // Both pages have one clock. Run twice, it would leap past the time that an answer may take.
  await one.clock.install()
  for (const page of [one, two]) {
    await page.goto(`${pages.address}/#/mine`)
    await page.reload()
  }
  await service.forgetRequests()
  // In one leap, the time for the answer would be over before it can come.
  for (let second = 0; second < 61 && (await storedToken(two)) === access_token; second++)
    await one.clock.runFor(1000)
  await expect.poll(() => storedToken(two)).not.toBe(access_token)
  // A second request would have left by now.
  await two.waitForTimeout(300)
  const renewals = (await service.requests()).filter(({ path }) => path === '/api/v2/auth/refresh')
  expect(renewals).toHaveLength(1)
})
