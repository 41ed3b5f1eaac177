import { expect, onTestFinished, test } from 'vitest'
import { startDesktop } from '../support/desktop'

test('what is typed shows on the screen with the input module of Chinese systems, also without a graphics card', async () => {
  const environment = { GTK_IM_MODULE: 'xim', WEBKIT_DISABLE_DMABUF_RENDERER: '1' }
  const desktop = await startDesktop({ environment })
  onTestFinished(() => desktop.stop())
  const page = await desktop.page()
  const { bounds } = (await desktop.window('main', ({ state }) => state.isFocused)).state
  await page.run(() => {
    document.body.innerHTML = '<input style="position: fixed; inset: 0; z-index: 9; background: white">'
    const field = document.querySelector('input')!
    field.focus()
    field.addEventListener('input', () => (field.style.background = field.value === 'ab' ? '#00f' : '#f00'))
  })
  const middle = `${bounds.x + Math.round(bounds.width / 2)},${bounds.y + Math.round(bounds.height / 2)}`
  const colour = () =>
    desktop.display.command('import', '-window', 'root', '-format', `%[pixel:p{${middle}}]`, 'info:')
  await desktop.display.type('a')
  await expect.poll(colour).toContain('(255,0,0)')
  await desktop.display.type('b')
  await expect.poll(colour).toContain('(0,0,255)')
})
