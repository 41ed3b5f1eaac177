/** Earlier versions of a memo, and annotations. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { cardOf, chooseOnCard } from '../memo/cardMenu'
import { setUpJourneys } from '../support/journey'
import { signOut, syncNow } from '../support/pages'

const journey = setUpJourneys()

async function append(page: Page, text: string, added: string) {
  await chooseOnCard(page, text, '编辑')
  await page.locator('article [role=textbox]:focus').waitFor()
  await page.keyboard.type(added)
  await page.keyboard.press('Control+Enter')
  await page.locator('article [role=textbox]').waitFor({ state: 'detached' })
}
async function restore(page: Page, label: string) {
  await page.locator('.history-row', { hasText: label }).first().click()
  await page.getByTestId('history-restore-btn').click()
  await page.getByRole('button', { name: '恢复', exact: true }).last().click()
}

test('a refused restore says why; one that is done keeps the unsynced text that it replaces', async () => {
  const page = await journey.open(['<p>plan</p>'])
  await append(page, 'plan', ' two')
  await expect.poll(journey.stored).toEqual(['<p>plan two</p>'])
  await journey.service.fail({
    path: '/api/v2/memo/[^/]+$',
    method: 'PUT',
    times: 1000,
    action: 'status',
    value: 502,
  })
  await append(page, 'plan', ' unsent')

  await chooseOnCard(page, 'plan', '更多', '历史版本')
  await page.route(
    '**/restore',
    (route) =>
      route.fulfill({
        headers: { 'access-control-allow-origin': '*' },
        json: { code: -1, message: '该历史版本暂不可恢复' },
      }),
    { times: 1 },
  )
  await restore(page, '正文变化')
  await page.getByText('该历史版本暂不可恢复').waitFor()
  expect(await cardOf(page, 'plan').innerText()).toContain('unsent')
  await restore(page, '正文变化')
  await page.locator('.history-list').waitFor({ state: 'detached' })
  expect(await journey.stored()).toEqual(['<p>plan</p>'])

  await journey.service.heal()
  await chooseOnCard(page, 'plan', '更多', '历史版本')
  await page.locator('.history-row', { hasText: '正文变化' }).first().waitFor()
  await restore(page, '本地草稿')
  await expect.poll(journey.stored).toEqual(['<p>plan two unsent</p>'])
})

test('who restores a version in a new time zone can sign out: the memo is no newer here than on the service', async () => {
  const page = await journey.open(['<p>plan</p>'])
  await append(page, 'plan', ' two')
  await expect.poll(journey.stored).toEqual(['<p>plan two</p>'])
  await syncNow(page)
  await page.locator('.sync-button[aria-busy=false]').waitFor()

  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setTimezoneOverride', { timezoneId: 'Pacific/Honolulu' })
  await chooseOnCard(page, 'plan', '更多', '历史版本')
  await restore(page, '正文变化')
  await page.locator('.history-list').waitFor({ state: 'detached' })
  await signOut(page)
  await page.waitForURL('**/#/login')
})

test('an annotation leaves other editors alone, waits over a restart, and quotes its memo', async () => {
  const page = await journey.open(['<p>roses</p>', '<p>tulips</p>'])
  await chooseOnCard(page, 'tulips', '编辑')
  await page.locator('article [role=textbox]').waitFor()
  await chooseOnCard(page, 'roses', '批注')
  await page.locator('.annotate-sheet-editor [role=textbox]:focus').waitFor()
  await page.keyboard.type('need sun')
  await page.locator('.annotate-sheet-close-button').click()
  await page.locator('.annotate-sheet-editor').waitFor({ state: 'detached' })
  expect(await page.locator('article [role=textbox]').innerText()).toBe('tulips')

  await page.reload()
  await chooseOnCard(page, 'roses', '批注')
  await page.locator('.annotate-sheet-editor .editor-send').click()
  await page.locator('.annotate-sheet-editor').waitFor({ state: 'detached' })
  await expect
    .poll(journey.stored)
    .toContainEqual(expect.stringMatching(/^<p>关联自：http.*memo_id=\S+ need sun<\/p>$/))
})
