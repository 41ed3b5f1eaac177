// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { cleanPage, mount, settle } from '@web/kit/testing/mount'
import { createServices, usePageServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import SmallPicture from './SmallPicture.vue'

vi.mock('vue-i18n', async (original) => ({
  ...(await original<typeof import('vue-i18n')>()),
  useI18n: () => ({ t: (key: string) => key }),
}))

test('a picture that was uploaded stays in view until its new address has loaded; another one takes its place at once', async () => {
  usePageServices(createServices(new SimulatedBrowser().openWindow(), createTestPage()))
  let end: { load(): void; fail(): void }
  HTMLImageElement.prototype.decode = () =>
    new Promise((resolve, reject) => (end = { load: resolve, fail: () => reject(new Error('no picture')) }))
  const fileOf = (id: number | string, thumbnail_url: string) => ({ id, type: 'image', thumbnail_url })
  const { place, props } = await mount(SmallPicture, { file: fileOf('picked', 'data:,tea') })
  const show = async (id: number, address: string) => {
    props.file = fileOf(id, address)
    await settle()
  }
  const shown = () => place.querySelector('img')!.getAttribute('src')

  await show(7, 'uploaded')
  expect(shown()).toBe('data:,tea')
  end!.load()
  await vi.waitFor(() => expect(shown()).toBe('uploaded'))
  await show(7, 'gone')
  end!.fail()
  await vi.waitFor(() => expect(shown()).toBe('gone'))
  await show(8, 'other')
  expect(shown()).toBe('other')
  cleanPage()
})
