/** Lists are put in order with the real pointer in the client's own window. */
import { afterAll, expect, test } from 'vitest'
import { signInDesktop, startDesktop, type TestDesktop } from '../support/desktop'
import { cornerOfPage } from '../support/pointer'
import { startTestService, type TestService } from '../support/service'

const ANA = 'ana@example.org'

let service: TestService
let desktop: TestDesktop
afterAll(async () => {
  await desktop?.stop()
  await service?.close()
})

const texts = async (selector: string) =>
  (await desktop.page()).run(
    (wanted) => [...document.querySelectorAll(wanted)].map(({ textContent }) => textContent),
    selector,
  )

async function click(selector: string) {
  await expect.poll(async () => (await texts(selector)).length).toBeGreaterThan(0)
  await (await desktop.page()).run((wanted) => document.querySelector<HTMLElement>(wanted)!.click(), selector)
}

/** Drags the first of two rows below the second, again until it has arrived: the rows may still be sliding in. */
async function swap(rows: string, labels: string) {
  await expect.poll(async () => (await texts(labels)).length).toBe(2)
  const corner = await cornerOfPage(desktop)
  const swapped = (await texts(labels)).toReversed()
  await expect
    .poll(
      async () => {
        if ((await texts(labels))[0] === swapped[0]) return swapped
        const [from, to] = await (
          await desktop.page()
        ).run(
          (wanted) =>
            [...document.querySelectorAll(wanted)].map(
              (row) => row.getBoundingClientRect().toJSON() as DOMRect,
            ),
          rows,
        )
        const [start, end] = [from!.top + from!.height / 2, to!.bottom - 4]
        const moveTo = (share: number) =>
          ['mousemove', corner.x + from!.left + 120, corner.y + start + share * (end - start)].map((word) =>
            String(typeof word === 'number' ? Math.round(word) : word),
          )
        const way = [0.2, 0.5, 0.8, 1].flatMap((share) => [...moveTo(share), 'sleep', '0.2'])
        await desktop.display.command(
          'xdotool',
          ...moveTo(0),
          'mousedown',
          '1',
          'sleep',
          '0.2',
          ...way,
          'mouseup',
          '1',
          'sleep',
          '0.5',
        )
        return texts(labels)
      },
      { timeout: 30_000 },
    )
    .toEqual(swapped)
}

test('capsules, pins and tags are dragged', async () => {
  service = await startTestService()
  await service.addAccount({ email: ANA, name: 'Ana' })
  const memo_slugs = await service.addMemos(ANA, [
    { content: '<p>one #a</p>', pin: 2 },
    { content: '<p>two #b</p>', pin: 1 },
  ])
  await service.call(
    'PUT',
    '/api/v1/memo/float/update',
    { memo_slugs },
    (await service.signIn(ANA)).access_token,
  )
  desktop = await startDesktop({ service })
  await signInDesktop(desktop, service, ANA)
  await desktop.window('main', ({ state }) => state.isFocused)
  const close = async (selector: string) => {
    await click(selector)
    await expect.poll(() => texts('[role=dialog]')).toEqual([])
  }

  await click('.pinned-stack .more')
  await expect.poll(() => texts('.pinned-row')).toHaveLength(2)
  await click('.sheet-item-text-button')
  await swap('.pinned-row', '.pinned-row .memo-text')
  await close('.sheet-item-close')

  await click('[data-memo-float-ball]')
  await swap('.capsule', '.capsule .text')
  await close('.float-panel header button:last-child')

  await click('.sidebar-section > .icon-button:last-child')
  await swap('.tag-sort-row', '.tag-sort-row .label')
}, 360_000)
