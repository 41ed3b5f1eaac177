/** What the journeys through the settings share: their steps, and an account for each case. */
import type { Page } from 'playwright-core'
import type { ControlMemo } from '../../service/control/memos'
import { pages, service } from '../support/journey'
import { until } from '../support/processes'

export const PASSWORD = 'secret-1'

let accounts = 0
/** By the pictures that pages were given. */
const captchaKeys = new Map<string | null, string>()

export async function addAccount(memos: readonly ControlMemo[] = []): Promise<string> {
  const email = `user${++accounts}@mail.example`
  await service.addAccount({ email, name: 'Ana', password: PASSWORD })
  await service.addMemos(email, memos)
  return email
}

export async function newPage(): Promise<Page> {
  const context = await pages.browser.newContext()
  context.on('response', async (response) => {
    if (!response.url().includes('/app/captcha')) return
    // The page may be gone before its picture is read.
    const answer = (await response.json().catch(() => null)) as {
      data: { code_key: string; image: string }
    } | null
    if (answer) captchaKeys.set(answer.data.image, answer.data.code_key)
  })
  return context.newPage()
}

export async function openHome(memos: readonly ControlMemo[] = []) {
  const email = await addAccount(memos)
  const page = await pages.openAs(email, await newPage())
  await editorOf(page).waitFor()
  return { page, email }
}

/** Starts the page anew at a route: going there from another one would only change the address. */
export async function loadRoute(page: Page, route: string): Promise<void> {
  await page.goto('about:blank')
  await page.goto(`${pages.address}/#${route}`)
}

export const editorOf = (page: Page) => page.locator('.memo-list-editor [contenteditable=true]')

export async function chooseInUserMenu(page: Page, name: string): Promise<void> {
  await page.locator('.user-menu-trigger').click()
  await page.getByRole('menuitem', { name }).click()
}

export async function openSettings(page: Page, tab: string): Promise<void> {
  await chooseInUserMenu(page, '设置')
  await page.locator('.settings-nav').getByRole('button', { name: tab }).click()
}

export const rowOf = (page: Page, title: string) =>
  page.locator('.settings .list-row').filter({ has: page.getByText(title, { exact: true }) })

export async function choose(page: Page, title: string, option: string): Promise<void> {
  await rowOf(page, title).getByRole('button').click()
  await page.getByRole('menuitemradio', { name: option, exact: true }).click()
}

export const seen = (page: Page, text: string) => page.getByText(text).first().waitFor()

/** Writes a memo that the service doesn't get until it is healed. */
export async function writeUnsynced(page: Page, text: string): Promise<void> {
  await service.fail({ path: '/memo', method: 'PUT', times: 1000, action: 'status', value: 503 })
  await service.fail({ path: '/memo', method: 'POST', times: 1000, action: 'status', value: 503 })
  await editorOf(page).click()
  await page.keyboard.type(text)
  await page.keyboard.press('Control+Enter')
  await page.locator('.memo-list').getByText(text).waitFor()
}

/** Types what the picture shows, and sends its form. */
export async function solveCaptcha(page: Page): Promise<void> {
  const picture = page.locator('.captcha-picture img')
  const key = await until('a captcha', async () => captchaKeys.get(await picture.getAttribute('src')))
  await page.fill('[name=captcha_code]', await service.captcha(key))
  await page.keyboard.press('Enter')
}

export async function signInByForm(page: Page, email: string, password: string): Promise<void> {
  await page.fill('[name=email]', email)
  await page.fill('[name=password]', password)
  await solveCaptcha(page)
}
