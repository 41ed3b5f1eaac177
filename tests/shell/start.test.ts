import { mkdtemp, rm } from 'node:fs/promises'
import { get } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { beforeAll, expect, onTestFinished, test } from 'vitest'
import { projectFolder } from '../support/build'
import { pages, service, setUpServiceAndPages } from '../support/journey'
import { SEEN_NOTICES } from '../support/notices'
import { signOut } from '../support/pages'
import { run } from '../support/processes'

setUpServiceAndPages()
beforeAll(async () => {
  await service.addAccount({ email: 'ana@example.org', name: 'Ana' })
  await service.addAccount({ email: 'ben@example.org', name: 'Ben' })
})

const stored = (page: Page) => page.evaluate(() => ({ ...localStorage }) as Record<string, string>)

test('the page server answers nothing but files of the pages, and goes on', async () => {
  const statusOf = async (path: string) => (await fetch(pages.address + path)).status
  // Browsers leave before the answer when a page is loaded anew.
  const leave = () =>
    new Promise((resolve) => {
      const request = get(`${pages.address}/homeEarly.js`)
        .on('error', () => {})
        .on('close', resolve)
      request.on('finish', () => setImmediate(() => request.destroy()))
    })
  for (let time = 0; time < 100; time++) await leave()
  const outside = '/..%2f..%2fpackage.json'
  expect([await statusOf('/assets'), await statusOf(outside), await statusOf('/')]).toEqual([404, 404, 200])
})

test('no other page can show ours in a frame', async () => {
  const page = await (await pages.browser.newContext()).newPage()
  await page.setContent(`<iframe src="${pages.address}/#/integration/grant?client_id=one"></iframe>`)
  await page.waitForLoadState('networkidle')
  expect(await page.frames()[1]!.locator('#app').count()).toBe(0)
})

test('pages that are served already are found again by their user alone', async () => {
  const homes = await Promise.all(
    ['one', 'two'].map((name) => mkdtemp(join(tmpdir(), `kovra-pages-${name}-`))),
  )
  onTestFinished(() => void Promise.all(homes.map((home) => rm(home, { recursive: true }))))
  const serve = async (home: string) => {
    const server = run('node', ['dist/pageServer/main.mjs', '--service', service.address], {
      cwd: projectFolder,
      env: { ...process.env, HOME: home, XDG_DATA_HOME: '' },
    })
    onTestFinished(() => server.stop())
    return (await server.waitFor(/(already )?listening on (\S+)/)).slice(1)
  }
  const [, address] = await serve(homes[0]!)
  expect(await serve(homes[0]!)).toEqual(['already ', address])
  expect(await serve(homes[1]!)).toEqual([undefined, expect.not.stringMatching(address!)])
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
  expect(left).toEqual(['device:language', 'device_id', 'kovra_auth_gen', 'redirect_path_after_login'])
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
