/** The service has lost its data, or an older copy of it was put back: this device holds the last copy. */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { strFromU8, unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { addAccount } from '../sharing/account'
import { choose, openClientAs, serviceWith } from '../support/nativeJourney'
import { until } from '../support/processes'

test('who signs out is asked first, and exports all memos with the pictures that are here', async () => {
  const service = await serviceWith()
  const { desktop } = await openClientAs(service, await addAccount(service))
  const homePage = async () => {
    const page = await desktop.page(/#\/mine/)
    const isShown = () => (document.querySelector('.memo-card img') as HTMLImageElement | null)?.naturalWidth
    await until('the picture', () => page.run(isShown).catch(() => 0))
    return page
  }
  await homePage()
  await desktop.restart()
  const page = await homePage()
  await service.fail({ path: '/(api|files)/', times: 9999, action: 'drop' })

  const archive = join(desktop.display.home, 'all.zip')
  await desktop.ask('files.answer', [archive])
  await page.click('.user-menu-trigger')
  await choose(page, '退出')
  await choose(page, '导出笔记')
  const files = await until('the archive', () => readFile(archive).then(unzipSync, () => null))
  const [memos, picture] = Object.values(files).map((bytes) => strFromU8(bytes, true))
  for (const text of ['old plan', 'april', 'bold']) expect(memos).toContain(text)
  expect(picture).toMatch(/^RIFF.{4}WEBP/s)
}, 240_000)
