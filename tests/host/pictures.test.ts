/** Pictures of attachments stay visible when the service is gone. */
import { readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { projectFolder } from '../support/build'
import { startDesktop, type TestDesktop } from '../support/desktop'

let desktop: TestDesktop | undefined
const picture = await readFile(join(projectFolder, 'web/public/icons/icon.png'))
const service = createServer((_request, response) => {
  response.writeHead(200, { 'content-type': 'image/png' }).end(picture)
})
await new Promise<void>((resolve) => service.listen(0, '127.0.0.1', resolve))
const address = `http://127.0.0.1:${(service.address() as AddressInfo).port}`

afterAll(async () => {
  await desktop?.stop()
  service.close()
})

test('a picture that a page has shown shows again from its file', async () => {
  desktop = await startDesktop({ environment: { KOVRA_SERVICE: address } })
  const page = await desktop.page()
  const widthOf = (source: string) =>
    page.run(async (source) => {
      const image = new Image()
      image.src = source
      await image.decode()
      return image.naturalWidth
    }, source)
  const keptFile = () =>
    page.run(() => {
      let kept = ''
      const read = (event: Event) => {
        const { shared } = JSON.parse((event as CustomEvent<string>).detail)
        kept = Object.values<{ localPath: string }>(shared.imageCache)[0]?.localPath ?? ''
      }
      document.addEventListener('kovra:from-bridge', read)
      document.dispatchEvent(new CustomEvent('kovra:to-bridge', { detail: '{"kind":"hello"}' }))
      document.removeEventListener('kovra:from-bridge', read)
      return kept
    })
  expect(await widthOf(`${address}/files/account-1/a.png?Expires=1&Signature=x`)).toBe(256)
  await expect.poll(keptFile).not.toBe('')
  service.closeAllConnections()
  service.close()
  expect(await widthOf(`item:///${await keptFile()}`)).toBe(256)
})
