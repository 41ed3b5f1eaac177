/** The client stays open for weeks, so what its lists have shown must leave its memory. */
import { expect, test } from 'vitest'
import { openClientAs, serviceWith } from '../support/nativeJourney'
import { until } from '../support/processes'

const ANA = 'ana@example.org'
const CHANGES = 12

declare const begun: WeakRef<Animation>[]

test('motions of a list leave the memory once they have ended', async () => {
  const service = await serviceWith({ email: ANA })
  await service.addMemos(
    ANA,
    Array.from({ length: 12 }, (_, index) => ({
      content: `<p>${index % 2 ? '#work ' : ''}note ${index}</p>`,
    })),
  )
  const { page } = await openClientAs(service, ANA)
  const seeMemos = (count: number) =>
    until(`${count} memos`, () =>
      page.run((count) => document.querySelectorAll('.memo-card').length === count, count).catch(() => false),
    )
  await seeMemos(12)
  await page.run(() => {
    const { animate } = Element.prototype
    Object.assign(window, { begun: [] })
    Element.prototype.animate = function (...motion) {
      const animation = animate.apply(this, motion)
      begun.push(new WeakRef(animation))
      return animation
    }
  })
  for (let change = 0; change < CHANGES; change++) {
    const isWhole = change % 2 === 1
    await page.run((hash) => void (location.hash = hash), isWhole ? '#/mine' : '#/mine?tag=work')
    await seeMemos(isWhole ? 12 : 6)
  }
  const count = await page.run(() => begun.length)
  expect(count).toBeGreaterThan(CHANGES)
  // The web view looks for what can go once much has come.
  const countKept = () =>
    page.run(() => {
      for (let round = 0; round < 40; round++) new Array(1_000_000).fill(round)
      return begun.filter((animation) => animation.deref()).length
    })
  await expect.poll(countKept, { interval: 200 }).toBeLessThan(count / 2)
})
