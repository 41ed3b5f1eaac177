/** Sharing and export in the real client, whose web view and host do much of it in their own way. */
import { existsSync } from 'node:fs'
import { mkdir, readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { unzipSync } from 'fflate'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openClientAs } from '../support/nativeJourney'
import { until } from '../support/processes'
import { startTestService, type TestService } from '../support/service'
import { addAccount, downloads, PICTURE } from './account'
import { differenceOf, STYLES, WITHOUT_BLUR } from './pictures'

let service: TestService

beforeAll(async () => void (service = await startTestService()))
afterAll(() => service?.close())

async function open() {
  const { desktop, page } = await openClientAs(service, await addAccount(service))
  const see = (text: string) =>
    until(text, () => page.run((text) => document.body.innerText.includes(text), text).catch(() => false))
  const press = (text: string) =>
    until(`the button ${text}`, () =>
      page.run((text) => {
        const usable = ':is(button, [role=menuitem]):not(:disabled, [aria-disabled=true])'
        const all = [...document.querySelectorAll<HTMLElement>(usable)]
        const found = all.find(
          (one) => (one.ariaLabel ?? one.textContent).trim().endsWith(text) && !one.closest('nav, aside'),
        )
        found?.click()
        return !!found
      }, text),
    )
  const goTo = (route: string) => page.run((hash) => void (location.hash = hash), route)
  await see('old plan')
  return { desktop, page, see, press, goTo, home: desktop.display.home }
}

test('an archive, a PDF and a folder are written where the user says, and a refusal is told', async () => {
  const { desktop, page, see, press, goTo, home } = await open()
  await page.run(() => location.replace('/index.html?again#/mine?source=export&format=pdf'))
  await see('其他格式')
  await mkdir(join(home, 'taken.zip'))
  await desktop.ask('files.answer', [join(home, 'taken.zip')])
  await press('导出')
  await see('无法写入所选位置，3 条笔记未能导出')

  await desktop.ask('files.answer', [join(home, 'all.zip')])
  await press('继续导出')
  await see('数据导出成功')
  const files = Object.entries(unzipSync(await readFile(join(home, 'all.zip'))))
  expect(files.map(([path]) => path.split('/').at(-1))).toEqual(['Ana的笔记.html', 'photo.png', 'voice.wav'])
  expect(Buffer.compare(files[1]![1], PICTURE)).toBe(0)

  await desktop.ask('files.answer', [join(home, 'all.pdf')])
  await press('导出 PDF')
  await until('the PDF', async () => existsSync(join(home, 'all.pdf')))
  const text = await desktop.display.command('pdftotext', '-layout', join(home, 'all.pdf'), '-')
  for (const part of ['#读书/笔记', 'a<b', '记录的意义', '2024-03-15', '[voice.wav]'])
    expect(text).toContain(part)
  expect(text).toMatch(/2\.\s+第二/)

  const parent = join(home, 'backups')
  await mkdir(parent)
  await service.fail({ path: 'voice.wav', times: 1, action: 'cut', value: 100 })
  await goTo('/labs/export')
  await desktop.ask('files.answer', [parent])
  await press('开始导出')
  await see('导出不完整：1 个附件')
  await service.forgetRequests()
  await desktop.ask('files.answer', [parent])
  await press('继续导出')
  await see('导出完成')
  expect(await downloads(service)).toEqual(['voice.wav'])
  const written = (await readdir(parent, { recursive: true })).map((path) => path.split('/').at(-1)!)
  expect(written.filter((name) => name.includes('.')).sort()).toEqual([
    'Ana的笔记.html',
    'photo.png',
    'voice.wav',
  ])
})

test('the picture of each style equals its card, and is saved and copied by its menu', async () => {
  const { desktop, page, press, home } = await open()
  const pictured = () =>
    until('the picture', () => page.run(() => !!document.querySelector('img.share-card')))
  await page.run((rules) => {
    document.head.append(Object.assign(document.createElement('style'), { textContent: rules }))
    document.querySelector<HTMLElement>('.memo-more')!.click()
  }, WITHOUT_BLUR)
  await press('分享')

  async function shotWithout(selector: string) {
    await page.run(async (selector) => {
      const style =
        document.querySelector('#hidden') ?? document.head.appendChild(document.createElement('style'))
      Object.assign(style, { id: 'hidden', textContent: `${selector} { opacity: 0 }` })
      for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
    }, selector)
    await desktop.screenshot(join(home, 'shot.png'))
    return readFile(join(home, 'shot.png'), 'base64')
  }
  for (const name of STYLES) {
    await press(name)
    await pictured()
    await expect
      .poll(
        async () => page.run(differenceOf, [await shotWithout('.live'), await shotWithout('.share-card')]),
        { message: name },
      )
      .toBeLessThan(0.0003)
  }

  await shotWithout('.live')
  const { x, y, width, height } = (await desktop.window('main')).state.bounds
  async function choose(label: string) {
    const middle = [x + width / 2, y + height / 2].map((value) => String(Math.round(value)))
    await desktop.display.command('xdotool', 'mousemove', ...middle, 'click', '3')
    await until('the menu', () => desktop.ask('menu', 'popup').catch(() => null))
    await desktop.ask('menu.choose', { menu: 'popup', label })
    await desktop.display.press('Escape')
  }
  await desktop.ask('files.answer', [join(home, 'card.png')])
  await choose('保存图片')
  await expect.poll(async () => (await readFile(join(home, 'card.png'))).readUint32BE(16)).toBe(720)
  await choose('复制图片')
  await expect
    .poll(() =>
      desktop.display.command('xclip', '-selection', 'clipboard', '-o', '-t', 'TARGETS').catch(() => ''),
    )
    .toContain('image/png')
}, 300_000)
