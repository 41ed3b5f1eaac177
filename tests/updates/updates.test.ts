/** Looking for a newer release in the real client, which runs from a clone. */
import { existsSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { openClientAs, serviceWith } from '../support/nativeJourney'
import { until } from '../support/processes'

const ANA = 'ana@example.org'

async function openClient(release?: object) {
  const service = await serviceWith({ email: ANA, name: 'Ana' })
  if (release) await service.control('POST', 'release', { version: '99.0.0', ...release })
  const { desktop, page } = await openClientAs(service, ANA)
  const menu = { window: (await desktop.window('main')).id }
  async function check() {
    // The menu is built anew several times while the page starts, and an item of a former one does nothing.
    await until('the first check', async () =>
      (await service.requests()).some(({ path }) => path.includes('/electron/latest')),
    )
    await until('the menu item', async () => (await desktop.ask('menu', menu)).join().includes('检查更新'))
    await desktop.ask('menu.choose', { menu, label: '检查更新' })
  }
  const press = (selector: string) =>
    page.run((wanted) => document.querySelector<HTMLElement>(wanted)!.click(), selector)
  const installers = join(desktop.display.home, '.local/share/kovra/updates/installer')
  return {
    service,
    desktop,
    page,
    check,
    press,
    dialog: () => page.text('.app-update'),
    tip: () => page.text('.app-update-tip'),
    downloads: () => (existsSync(installers) ? readdirSync(installers) : []),
  }
}

test('the check says that the client is up to date, and without the service that it failed', async () => {
  const { service, check, dialog, page } = await openClient()
  await check()
  await expect.poll(dialog).toContain('当前为最新版本')
  await service.fail({ path: '/electron/latest', times: 1000, action: 'drop' })
  await check()
  await expect.poll(dialog).toContain('检查更新失败')

  const sheets = await page.run(() => [...document.querySelectorAll('link')].map(({ href }) => href).join())
  expect([/AppUpdate/.test(sheets), /BrowserOffers|TestAnnouncement/.test(sheets)]).toEqual([true, false])
}, 120_000)

test('a newer release is downloaded by itself, and installing it over a clone ends in the failure tip', async () => {
  const releaseNotes = { zh: '更快\n更稳<img src=x onerror="document.title=1">' }
  const { check, dialog, tip, press, downloads, page } = await openClient({ releaseNotes })
  await expect.poll(tip, { timeout: 60_000 }).toContain('新版本已准备就绪')
  expect(downloads()).toEqual(['kovra.bin'])
  await check()
  await expect.poll(dialog).toMatch(/99\.0\.0\s+更快\n更稳\s+重启并安装/)
  expect(await page.run(() => document.querySelector('.app-update-notes img'))).toBeNull()
  await press('.app-update > button')
  await expect.poll(tip).toContain('更新失败')
}, 120_000)

test('an installer with one changed byte gives the error and leaves no file', async () => {
  const { tip, downloads } = await openClient({ isDamaged: true })
  await expect.poll(tip, { timeout: 60_000 }).toContain('更新失败')
  expect(downloads()).toEqual([])
}, 120_000)
