/** The real pointer over the client's main window. */
import type { TestDesktop } from './desktop'
import { until } from './processes'

/** Where the page begins on the screen, as the pointer tells it. */
export async function cornerOfPage(desktop: TestDesktop): Promise<{ x: number; y: number }> {
  const { bounds } = (await desktop.window('main')).state
  const page = await desktop.page()
  await page.run(() => {
    const { dataset } = document.body
    delete dataset.corner
    window.onmousemove = ({ screenX, screenY, clientX, clientY }) =>
      (dataset.corner = JSON.stringify({ x: screenX - clientX, y: screenY - clientY }))
  })
  let step = 0
  const corner = await until('the pointer', async () => {
    await desktop.display.command('xdotool', 'mousemove', `${bounds.x + 200 + ++step}`, `${bounds.y + 400}`)
    return page.run(() => document.body.dataset.corner)
  })
  return JSON.parse(corner) as { x: number; y: number }
}

/** Presses the wheel on an element that matches: the driver knows only the main button. */
export async function middleClick(desktop: TestDesktop, selector: string, place = 0): Promise<void> {
  const corner = await cornerOfPage(desktop)
  const middle = await (
    await desktop.page()
  ).run(
    (selector, place) => {
      const { left, top, width, height } = document.querySelectorAll(selector)[place]!.getBoundingClientRect()
      return { x: left + width / 2, y: top + height / 2 }
    },
    selector,
    place,
  )
  const at = [corner.x + middle.x, corner.y + middle.y].map((length) => String(Math.round(length)))
  await desktop.display.command('xdotool', 'mousemove', ...at, 'click', '2')
}
