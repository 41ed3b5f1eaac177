import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { pages, service, setUpServiceAndPages } from '../support/journey'
import { SEEN_NOTICES } from '../support/notices'
import { signOut } from '../support/pages'

setUpServiceAndPages()
beforeAll(async () => {
  await service.addAccount({ email: 'ana@example.org', name: 'Ana' })
  await service.addAccount({ email: 'ben@example.org', name: 'Ben' })
})

const stored = (page: Page) => page.evaluate(() => ({ ...localStorage }) as Record<string, string>)

test('the page server answers nothing but files of the pages, and goes on', async () => {
  const statusOf = async (path: string) => (await fetch(pages.address + path)).status
  const outside = '/..%2f..%2fpackage.json'
  expect([await statusOf('/assets'), await statusOf(outside), await statusOf('/')]).toEqual([404, 404, 200])
})

test('without a session the home page leads to sign-in, and is remembered', async () => {
  const page = await pages.open('/#/mine?tag=x')
  await page.waitForURL('**/#/login')
  expect(await stored(page)).toMatchObject({ redirect_path_after_login: '/mine?tag=x' })
})

test('signing out in one window empties all of them, and leaves nothing of the account', async () => {
  const first = await pages.openAs('ana@example.org')
  await first.getByText('Ana').waitFor()
  expect(first.url()).not.toContain('token')
  const second = await first.context().newPage()
  await second.goto(pages.address)
  await second.getByText('Ana').waitFor()

  await signOut(first)
  await Promise.all([first.waitForURL('**/#/login'), second.waitForURL('**/#/login')])
  const left = Object.keys(await stored(first))
    .filter((key) => !(key in SEEN_NOTICES))
    .sort()
  expect(left).toEqual(['device_id', 'kovra_auth_gen', 'redirect_path_after_login'])
})

test('a draft is not lost without a question', async () => {
  const page = await pages.openAs('ana@example.org')
  await page.evaluate(() => localStorage.setItem('draft:new', '<p>begun</p>'))
  await signOut(page)
  const stay = page.getByRole('button', { name: '继续写' })
  await stay.click()
  await stay.waitFor({ state: 'detached' })
  expect(await stored(page)).toHaveProperty('me')
  await signOut(page)
  await page.getByRole('button', { name: '强制退出' }).click()
  await page.waitForURL('**/#/login')
  expect(await stored(page)).not.toHaveProperty('draft:new')
})

test('damaged storage never leaves a blank page', async () => {
  const page = await pages.openAs('ana@example.org')
  await page.getByText('Ana').waitFor()
  await page.evaluate(() => {
    for (const key of Object.keys(localStorage)) if (key !== 'kovra_auth') localStorage.setItem(key, '{')
    for (const key of ['hotkeys', 'store:app', 'store:stat']) localStorage.setItem(key, '[null]')
  })
  await page.reload()
  await page.getByText('Ana').waitFor()
})
