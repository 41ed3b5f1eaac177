/** What a hand does with a card while others write. */
import { expect, test } from 'vitest'
import { openClientAs, serviceWith } from '../support/nativeJourney'
import { mouseOver, placeOfText } from '../support/pointer'
import { until } from '../support/processes'

const ANA = 'ana@example.org'

test('a double click opens the editor also where the text of another device arrives during it', async () => {
  const service = await serviceWith({ email: ANA })
  const [slug] = await service.addMemos(ANA, [{ content: '<p>roses</p>' }])
  const { desktop, page } = await openClientAs(service, ANA)
  await until('the memo', () => page.run(() => !!document.querySelector('.memo-card .memo-text')))
  const mouse = await mouseOver(desktop)
  const { x, y } = mouse.onScreen(await placeOfText(page, '.memo-card .memo-text', 'roses'))

  const { access_token } = await service.signIn(ANA)
  await service.call('PUT', `/api/v2/memo/${slug}`, { content: '<p>roses, tulips</p>' }, access_token)
  await service.fail({ path: 'memo/(latest_)?updated', action: 'delay', value: 450, times: 1 })
  // As if the window had just got the keys.
  await page.run(() => void dispatchEvent(new Event('focus')))
  const longPress = ['mousedown', '1', 'sleep', '0.5', 'mouseup', '1']
  await desktop.display.command('xdotool', 'mousemove', `${x}`, `${y}`, 'click', '1', ...longPress)
  const written = await until('the editor', () =>
    page.run(() => document.querySelector('.memo-card .editor-text')?.textContent),
  )
  expect(written).toBe('roses, tulips')
})
