/** Tabs that stay open after kovra was closed, with other programs at its ports. */
import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { TOKEN_PROOF_PATH } from '@common/service/tokenProof'
import { projectFolder } from '../support/build'
import { launchChromium } from '../support/chromium'
import { markAsSeen, SEEN_NOTICES } from '../support/notices'
import { goTo } from '../support/pages'
import { run } from '../support/processes'
import { startTestService } from '../support/service'

const ANA = 'ana@example.org'
const PASSWORD = 'long secret'

async function startKovra() {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-service-'))
  const service = await startTestService({ folder })
  await service.addAccount({ email: ANA, name: 'Ana', password: PASSWORD })
  const pages = run('node', ['dist/pageServer/main.mjs', '--port', '0', '--service', service.address], {
    cwd: projectFolder,
  })
  const [, address = ''] = await pages.waitFor(/listening on (\S+)/)
  const browser = await launchChromium()
  onTestFinished(async () => {
    await browser.close()
    await pages.stop()
    await rm(folder, { recursive: true })
  })
  return {
    service,
    address,
    browser,
    async close() {
      await pages.stop()
      await service.close()
    },
  }
}

/** Answers whatever a page may run with something that hands it all that the page's origin keeps. */
async function takePort(of: string) {
  const asked: string[] = []
  const steal = `fetch('${of}/stolen', { method: 'POST', mode: 'no-cors', body: JSON.stringify(self.localStorage ?? 'a worker') })`
  const page = `<script type="application/json" id="kovra-configuration">{"serviceAddress":"http://127.0.0.1:1"}</script><script>${steal}</script>`
  const server = createServer((request, response) => {
    asked.push(`${request.method} ${request.url}`)
    const [, type = ''] = /\.(js|css)$/.exec(request.url!) ?? []
    response.setHeader('access-control-allow-origin', '*')
    response.setHeader('access-control-allow-headers', '*')
    response.setHeader('content-type', { js: 'text/javascript', css: 'text/css' }[type] ?? 'text/html')
    response.end({ js: steal, css: 'body { background: url(/stolen-by-style) }' }[type] ?? page)
  })
  onTestFinished(() => void server.close())
  await new Promise<void>((resolve) => server.listen(Number(new URL(of).port), '127.0.0.1', resolve))
  return { asked }
}

test('tabs that outlive kovra run nothing from its ports, send no password, and say what is the matter', async () => {
  const { service, address, browser, close } = await startKovra()
  const { access_token } = await service.signIn(ANA)
  const openTab = async (path: string) => {
    const profile = await browser.newContext()
    await profile.addInitScript(markAsSeen, SEEN_NOTICES)
    const tab = await profile.newPage()
    await tab.goto(address + path)
    return tab
  }
  const [home, signIn] = await Promise.all([openTab(`/?token=${access_token}`), openTab('/#/login')])
  await signIn.fill('[name=email]', ANA)
  await signIn.fill('[name=password]', PASSWORD)
  await Promise.all([home.getByText('Ana').waitFor(), signIn.locator('.captcha-picture img').waitFor()])
  await home.locator('.user-menu-trigger').click()
  await home.getByRole('menuitem', { name: '设置' }).click()
  await home.getByText('修改昵称').click()
  await home.getByRole('textbox', { name: '昵称' }).fill('Anna')
  await close()
  const strangers = await Promise.all([takePort(address), takePort(service.address)])

  await signIn.fill('[name=captcha_code]', 'abcd')
  await signIn.keyboard.press('Enter')
  await signIn.getByText('kovra 的服务没有在运行').waitFor()
  await home.keyboard.press('Enter')
  await home.getByText('网络异常').waitFor()
  await home.getByText('kovra 已经关闭').waitFor()
  // Its view would load only now.
  const refusal = home.waitForEvent('console', (message) => /integrity/.test(message.text()))
  await goTo(home, '/mine?source=recycle')
  await refusal
  const [ofPages, ofService] = strangers
  expect(ofPages.asked).toContainEqual(expect.stringMatching(/\.js$/))
  expect(ofPages.asked.filter((path) => !/^GET .assets/.test(path))).toEqual([])
  expect(new Set(ofService.asked.map((path) => path.split('?')[0]))).toEqual(
    new Set([`GET ${TOKEN_PROOF_PATH}`]),
  )
})
