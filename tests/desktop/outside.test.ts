import { afterAll, beforeAll, expect, test } from 'vitest'
import { startDesktop, type TestDesktop } from '../support/desktop'
import { chooseFromMenu } from '../support/pointer'
import { installBrowser } from '../support/userBrowser'

let desktop: TestDesktop

beforeAll(async () => {
  desktop = await startDesktop()
})
afterAll(() => desktop?.stop())

test('links of a page open in the browser of the user, and nothing else of them opens', async () => {
  const visits = await installBrowser(desktop.display.home)
  const page = await desktop.page()
  await page.run(() => {
    document.body.innerHTML = `
      <a id="here" href="https://example.com/here">here</a>
      <a id="new" href="https://example.com/new" target="_blank">new</a>
      <a id="file" href="file:///etc/passwd">file</a>`
  })
  for (const link of ['#file', '#here', '#new']) await page.click(link)
  await page.tellHost('openUrl', 'file:///etc/passwd')
  await page.tellHost('openUrl', 'https://example.com/asked')
  await expect.poll(visits).toEqual(['here', 'new', 'asked'].map((name) => `https://example.com/${name}`))
  expect(await page.address()).toMatch(/^kovra:/)
})

test('a picture of a page can be copied', async () => {
  const page = await desktop.page()
  await page.run(() => {
    const canvas = document.createElement('canvas')
    canvas.width = canvas.height = 100
    const picture = new Image()
    picture.src = canvas.toDataURL()
    picture.style.cssText = 'position: fixed; inset: 0 auto auto 0; background: green'
    document.body.replaceChildren(picture)
  })
  const { bounds } = (await desktop.window('main')).state
  await chooseFromMenu(desktop, { x: bounds.x + 50, y: bounds.y + 70 }, '复制图片')
  await expect
    .poll(() =>
      desktop.display.command('xclip', '-selection', 'clipboard', '-o', '-t', 'TARGETS').catch(() => ''),
    )
    .toContain('image/png')
})
