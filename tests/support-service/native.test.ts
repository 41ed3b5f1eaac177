/** A ticket from the real client, with its logs. */
import { expect, test } from 'vitest'
import type { Mail } from '../../service/outbox'
import { openClientAs, serviceWith } from '../support/nativeJourney'
import { until } from '../support/processes'

const ANA = { email: 'ana@mail.example', name: 'Ana', password: 'secret1' }

test('the logs go with a ticket, and hold no token, password or memo text', async () => {
  const service = await serviceWith(ANA)
  await service.addMemos(ANA.email, [{ content: '<p>quokka</p>' }])
  const { desktop } = await openClientAs(service, ANA.email)
  const shows = (words: string) =>
    until(words, async () => (await (await desktop.page()).text('body').catch(() => ''))?.includes(words))
  await shows('quokka')
  const page = await desktop.page()
  await page.run(() => void (location.hash = '#/mine?source=feedback&view=feedback'))
  await shows('反馈类型')
  await page.run(() => document.querySelector<HTMLElement>('.chips button')!.click())
  await page.type('.form textarea', 'it does not open')
  await page.click('.form .submit')
  await shows('提交成功')

  const [ticket] = await service.control<Mail[]>('GET', 'mails')
  expect(ticket!.text).toContain('platform: linux')
  const addresses = [...ticket!.text.matchAll(/^log: (.+)/gm)].map(([, address]) => address!)
  const logs = (
    await Promise.all(addresses.map(async (address) => (await service.fetch(address)).text()))
  ).join()
  expect(logs).toContain('request')
  const stored = await page.run(() => JSON.stringify(localStorage))
  const tokens = [...stored.matchAll(/(?:access|refresh)_?token\W+([\w|.-]{16,})/gi)].map(
    ([, token]) => token!,
  )
  expect(tokens).not.toEqual([])
  for (const secret of ['quokka', ANA.password, ...tokens]) expect(logs).not.toContain(secret)
}, 240_000)
