/** Addresses of files end with the service's run. A page that was open before asks for fresh ones. */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { expect, onTestFinished, test } from 'vitest'
import type { ServiceFile, VideoUpload } from '@common/service/records'
import { uploaderTo } from '../sharing/account'
import { startTestPages } from '../support/pages'
import { startTestService } from '../support/service'
import { filmPhoneVideo } from './phoneVideo'

const ANA = 'ana@example.org'

test('after a restart of the service covers show, live photos move, and a turned photo fits the window', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-restart-'))
  let service = await startTestService({ folder })
  const pages = await startTestPages(service)
  onTestFinished(async () => {
    await pages.close()
    await service.close()
    await rm(folder, { recursive: true })
  })
  await service.addAccount({ email: ANA })
  const { access_token } = await service.signIn(ANA)
  const ask = async <Answer>(method: string, path: string, fields: object) =>
    (await service.call<Answer>(method, path, { ...fields }, access_token)).data
  const film = Buffer.from(await filmPhoneVideo(), 'base64')
  const landscape = sharp({ create: { width: 1600, height: 900, channels: 3, background: '#4060d0' } })
  const photo = Buffer.from(await landscape.jpeg().toBuffer())

  const uploads = '/api/v1/file/video/uploads'
  const { id, oss } = await ask<VideoUpload>('POST', uploads, { name: 'walk.mov', cover_extension: 'jpg' })
  const headers = { authorization: `Bearer ${oss.credentials.security_token}` }
  for (const [path, body] of [[oss.path, film] as const, [oss.cover_path, photo] as const])
    await service.fetch(`${oss.endpoint}/${path}`, { method: 'PUT', headers, body })
  const { file } = await ask<{ file: ServiceFile }>('POST', `${uploads}/${id}/complete`, { has_cover: 1 })
  const upload = await uploaderTo(service, ANA)
  const halves = [
    await upload('sea.jpg', 'image/jpeg', photo),
    await upload('sea.mov', 'video/quicktime', film, { type: 'live_photo' }),
  ]
  await ask('POST', '/api/v2/memo', { content: '<p>both</p>', file_ids: [file.id, ...halves] })

  const page = await pages.openAs(ANA)
  await page.getByText('both').waitFor()
  const port = Number(new URL(service.address).port)
  await service.close()
  service = await startTestService({ folder, port })
  await page.reload()
  const widths = () =>
    page
      .locator('.memo-pictures img')
      .evaluateAll((all) => all.map((one) => (one as HTMLImageElement).naturalWidth))
  await expect.poll(widths).toEqual([1600, 569])

  await page.locator('.memo-pictures button').nth(1).click()
  await page.getByRole('button', { name: 'LIVE' }).click()
  const position = () =>
    page.locator('.viewer-stage video').evaluate((video) => (video as HTMLVideoElement).currentTime)
  await expect.poll(position).toBeGreaterThan(0)

  await page.getByRole('button', { name: '旋转' }).click()
  const { width, height } = page.viewportSize()!
  await expect
    .poll(async () => {
      const box = (await page.getByRole('img', { name: 'sea.jpg' }).boundingBox())!
      return (
        box.width < box.height &&
        box.x >= 0 &&
        box.x + box.width <= width &&
        box.y >= 0 &&
        box.height <= height
      )
    })
    .toBe(true)
})
