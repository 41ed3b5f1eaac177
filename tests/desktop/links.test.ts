import { expect, test } from 'vitest'
import { openClientAs, serviceWith } from '../support/nativeJourney'
import { middleClick } from '../support/pointer'
import { installBrowser } from '../support/userBrowser'

const ANA = 'ana@example.org'

test('a middle click on a link in a memo does what a click does, and never leaves the page', async () => {
  const service = await serviceWith({ email: ANA })
  const [slug] = await service.addMemos(ANA, [{ content: '<p>beans</p>', created_at: '2026-01-01 10:00:00' }])
  const away = ['/recovery.html', 'index.html?other#/login', 'kovra://./index.html#/labs/database']
  const links = [...away, 'https://example.com/outside'].map((href) => `<a href="${href}">link</a>`)
  const drawing =
    '<svg width="60" height="20"><a xlink:href="/recovery.html"><rect width="60" height="20"/></a></svg>'
  const memoLink = `https://v.kovra.example/mine/?memo_id=${slug}`
  await service.addMemos(ANA, [{ content: `<p>${drawing} ${links.join(' ')} ${memoLink}</p>` }])

  const { desktop, page } = await openClientAs(service, ANA)
  const visits = await installBrowser(desktop.display.home)
  await expect.poll(() => page.run(() => document.querySelectorAll('.memo-text a').length)).toBe(6)
  const before = await page.address()

  for (let place = 0; place < 5; place++) await middleClick(desktop, '.memo-text a', place)
  await expect.poll(visits).toEqual(['https://example.com/outside'])
  expect(await page.address()).toBe(before)
  await middleClick(desktop, '.memo-text a', 5)
  await expect.poll(() => page.text('.memo-detail')).toContain('beans')
}, 180_000)
