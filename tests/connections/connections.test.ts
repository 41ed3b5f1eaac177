/** Other programs and the user's memos: the web hook, personal tokens, authorisations, and Notion. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { setUpJourneys } from '../support/journey'

const journey = setUpJourneys()

const press = (page: Page, name: string) => page.getByRole('button', { name }).last().click()

async function openAt(route: string): Promise<Page> {
  const page = await journey.open()
  await page.locator('.user-menu-trigger').waitFor()
  await page.goto(`${journey.pages.address}/#${route}`)
  await page.reload()
  return page
}

test('the example of the web hook makes a memo as it is shown, a hundred a day, until its address is reset', async () => {
  const page = await openAt('/mine?source=incoming_webhook')
  await page.getByRole('dialog').getByText('API', { exact: true }).click()
  const [head, example] = (await page.locator('pre', { hasText: 'POST' }).innerText()).split('\n\n')
  const address = /POST (\S+)/.exec(head!)![1]!
  const send = async (body: string) => {
    const answer = await fetch(address, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body,
    })
    return ((await answer.json()) as { code: number }).code
  }
  await send(example!)
  await send(
    JSON.stringify({ content: 'a<b R&D <img src=x onerror=alert(1)> 2*3*4', content_type: 'markdown' }),
  )
  expect(await journey.stored()).toEqual([
    `<p><strong>加粗</strong> #标签 ${journey.service.address}</p>`,
    '<p>a&lt;b R&amp;D &lt;img src=x onerror=alert(1)&gt; 2*3*4</p>',
  ])
  for (let count = 3; count <= 100; count++) expect(await send('{"content":"more"}')).toBe(0)
  expect(await send('{"content":"too much"}')).toBe(-1)

  await page.getByText('重置 API URL').click()
  await page.getByText('已重置').waitFor()
  await journey.service.advanceClock(24 * 60 * 60 * 1000)
  expect(await send(example!)).toBe(-1)
  expect(await journey.stored()).toHaveLength(100)
  expect(JSON.stringify(await journey.service.requests())).not.toContain(address.split('/').at(-2))
})

test('a token is shown once, is kept nowhere in the page, and can be revoked', async () => {
  const page = await openAt('/mine?source=mcp_clients')
  await press(page, '添加其他应用')
  await press(page, 'Token 连接')
  await page.getByText('当前没有个人 Token').waitFor()
  await press(page, '创建')
  await page.getByRole('textbox', { name: 'Token 名称' }).fill('<b>mine</b>')
  await page.keyboard.press('Enter')
  const token = await page.locator('pre', { hasText: /^kovra_/ }).innerText()
  await press(page, '关闭')
  await page.getByText('<b>mine</b>').waitFor()
  expect(
    (await page.content()) + (await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))),
  ).not.toContain(token)
  await press(page, '注销')
  await page.getByText('确定注销吗？').waitFor()
  await press(page, '注销')
  await page.getByText('当前没有个人 Token').waitFor()
})

test('a program gets its code at the address that it registered and at no other, and can be disconnected', async () => {
  const back = `${journey.service.address}/terms`
  await journey.service.control('POST', 'programs', {
    client_id: 'one',
    client_name: '<i>Tool</i>',
    redirect_uris: [back],
  })
  const grant = (redirect_uri: string) =>
    `/integration/grant?${new URLSearchParams({ client_id: 'one', redirect_uri, state: 's1', code_challenge: 'c'.repeat(43) })}`

  const page = await openAt(grant('https://thief.example/'))
  await press(page, '继续')
  await page.getByText(/没有登记过|not registered/).waitFor()

  await page.goto(`${journey.pages.address}/#${grant(back)}`)
  await page.getByText('<i>Tool</i>').first().waitFor()
  // A token that the service doesn't accept leads back to the question.
  await page.route(
    '**/oauth/authorize',
    (route) =>
      route.continue({
        postData: route
          .request()
          .postData()!
          .replace(/token=.*/, 'token=stale'),
      }),
    { times: 1 },
  )
  await press(page, '继续')
  await page.getByText('登录凭证无效').waitFor()
  await press(page, '继续')
  await page.waitForURL(/\/terms\?code=[\w-]+&state=s1$/)

  await page.goto(`${journey.pages.address}/#/mine?source=mcp_clients`)
  await press(page, '<i>Tool</i>')
  await press(page, '断开')
  await page.getByText('确定断开连接？').waitFor()
  await press(page, '断开')
  await page.getByText('已断开连接').waitFor()
})

test('Notion is connected, given a database and switched on, where there is one', async () => {
  journey.email = 'early@example.org'
  await journey.service.addAccount({ email: journey.email, created_at: '2020-01-01T00:00:00Z' })
  const page = await openAt('/mine?source=notion_sync')
  await press(page, 'Notion 授权')
  await page.getByText('本地服务无法连接 Notion。').waitFor()

  const move = {
    party: 'notion',
    state: 'confirmed',
    workspace_name: 'Home',
    databases: [{ id: 'd1', name: 'Inbox' }],
  }
  const { code } = (await journey.service.playOutside(move)) as { code: string }
  await page.route('https://notion.example/**', (route) => route.fulfill({ body: 'Notion' }))
  await press(page, 'Notion 授权')
  await page.waitForURL(/notion\.example/)
  await page.goto(`${journey.pages.address}/#/notion_auth${new URL(page.url()).search}&code=${code}`)
  await page.getByText('已授权').waitFor()
  await press(page, '选择 Database')
  await page.getByText('Inbox').click()
  await press(page, '开启同步')
  await page.getByText('同步中').waitFor()
  expect(page.url()).not.toContain('code=')
})
