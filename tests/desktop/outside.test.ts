import { chmod, mkdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startDesktop, type TestDesktop } from '../support/desktop'

let desktop: TestDesktop

/** A browser that only notes down what it is asked to open, and where it would put temporary files if told. */
async function installBrowser(home: string): Promise<() => Promise<string[]>> {
  const visits = join(home, 'visits')
  const program = join(home, 'browser')
  const applications = join(home, '.local/share/applications')
  await mkdir(applications, { recursive: true })
  await writeFile(program, `#!/bin/sh\necho "$1$TMPDIR" >> ${visits}\n`)
  await chmod(program, 0o700)
  const entry = ['[Desktop Entry]', 'Type=Application', 'Name=Browser', `Exec=${program} %u`]
  await writeFile(join(applications, 'browser.desktop'), [...entry, ''].join('\n'))
  const types = ['http', 'https', 'mailto'].map((scheme) => `x-scheme-handler/${scheme}=browser.desktop`)
  await writeFile(join(applications, 'mimeapps.list'), ['[Default Applications]', ...types, ''].join('\n'))
  return async () => (await readFile(visits, 'utf8').catch(() => '')).split('\n').filter(Boolean)
}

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
  const place = [`${bounds.x + 50}`, `${bounds.y + 70}`]
  await desktop.display.command('xdotool', 'mousemove', ...place, 'click', '3')
  await expect.poll(() => desktop.ask('menu', 'popup').catch(() => [])).toContain('复制图片')
  await desktop.ask('menu.choose', { menu: 'popup', label: '复制图片' })
  await expect
    .poll(() =>
      desktop.display.command('xclip', '-selection', 'clipboard', '-o', '-t', 'TARGETS').catch(() => ''),
    )
    .toContain('image/png')
})
