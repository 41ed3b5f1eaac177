/** What stays on the device of a user who has used everything and signs out. All that she writes holds "quokka". */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { chatOf } from '../agent/chatPage'
import { chooseOnCard } from '../memo/cardMenu'
import { setUpAgent } from '../support/agent'
import { projectFolder } from '../support/build'
import { setUpJourneys } from '../support/journey'
import { openClientAs } from '../support/nativeJourney'
import { signOut } from '../support/pages'
import { until } from '../support/processes'

const journey = setUpJourneys()

const PICTURE = join(projectFolder, 'web/public/icons/icon.png')

const OF_THE_DEVICE =
  /^local (device[:_]|kovra_auth_gen|redirect_path_after_login = \/mine$)|^table (counts = .*"counts":\{\}|notes = .*"value":null)/

async function addAccount(): Promise<string> {
  const email = journey.email.replace('ana', 'quokka')
  await journey.service.addAccount({ email, name: 'quokka' })
  const memos = ['first', 'second', 'third'].map((place, index) => ({
    content: `<p>#quokka/walks the ${place} quokka</p>`,
    created_at: 1_700_000_000 + index,
  }))
  await journey.service.addMemos(email, memos)
  return email
}

/** The picture's file ends with words, by which its copies are found. */
async function addPicturedMemo(email: string): Promise<void> {
  const { access_token } = await journey.service.signIn(email)
  const ask = async (method: string, path: string, fields = {}) =>
    (await journey.service.call<Record<string, string>>(method, `/api/${path}`, fields, access_token)).data
  const { host, dir, policy, signature } = await ask('GET', 'v1/file/oss_signature')
  const form = new FormData()
  for (const [name, value] of Object.entries({ policy, signature, key: `${dir}/a.png` }))
    form.set(name, value!)
  form.set('file', new Blob([readFileSync(PICTURE), 'pictured quokka'], { type: 'image/png' }))
  await fetch(host!, { method: 'POST', body: form })
  const { id } = await ask('PUT', 'v1/file', { path: `${dir}/a.png` })
  await ask('POST', 'v2/memo', { content: '<p>quokka</p>', file_ids: [id] })
}

/** Runs in the page: every place where it can keep something, one line an entry. */
async function readAllStorage(): Promise<string[]> {
  const answerOf = <Value>(request: IDBRequest<Value>) =>
    new Promise<Value>((resolve) => (request.onsuccess = () => resolve(request.result)))
  const lines = [
    ...Object.entries(localStorage).map(([key, text]) => `local ${key} = ${text}`),
    ...Object.entries(sessionStorage).map(([key, text]) => `session ${key} = ${text}`),
    ...(await caches.keys()).map((name) => `cache ${name}`),
    ...(document.cookie ? [`cookies ${document.cookie}`] : []),
  ]
  const files = (await navigator.storage.getDirectory()) as unknown as { keys(): AsyncIterable<string> }
  for await (const name of files.keys()) lines.push(`file ${name}`)
  for (const { name } of await indexedDB.databases()) {
    const database = await answerOf(indexedDB.open(name!))
    for (const table of Array.from(database.objectStoreNames))
      for (const row of await answerOf(database.transaction(table).objectStore(table).getAll()))
        lines.push(`table ${table} = ${JSON.stringify(row)}`)
    database.close()
  }
  return lines
}

/** Opens every page that there is for users, and the views of the home page. */
async function lookEverywhere(page: Page) {
  const paths = await page.evaluate<string[]>(
    `app.__vue_app__.config.globalProperties.$router.getRoutes()
       .filter(({ path, meta }) => meta.requireAuth && !/:|tray|window/.test(path)).map(({ path }) => path)`,
  )
  const sources = ['stat', 'notify', 'recycle', 'rarode', 'search&query=quokka', 'insight', 'random_walk']
  for (const path of [...paths, ...sources.map((source) => `/mine?source=${source}`), '/mine']) {
    await page.goto('about:blank')
    await page.goto(`${journey.pages.address}/#${path}`, { waitUntil: 'networkidle' })
  }
}

test('nothing of the account stays in the storage of the page', async () => {
  const email = await addAccount()
  await setUpAgent(journey.service, email)
  const page = await journey.pages.openAs(email)
  const editor = page.locator('.editor-text').first()
  async function write(text: string) {
    await editor.fill(text)
    const uploaded = page.waitForResponse(/v1\/file\/?$/)
    await page.locator('.editor input[type=file]').first().setInputFiles(PICTURE)
    await uploaded
  }

  await chooseOnCard(page, 'first', '加入浮窗')
  await chooseOnCard(page, 'second', '置顶')
  await write('a pictured quokka')
  await expect.poll(async () => (await editor.press('Control+Enter'), editor.textContent())).toBe('')
  await page.getByRole('searchbox').fill('quokka')
  await page.keyboard.press('Enter')
  const chat = chatOf(page)
  await chat.show()
  await chat.ask('Where is the quokka?')
  await chat.field.fill('an unsent quokka')
  await lookEverywhere(page)
  await write('a drafted quokka')
  await expect
    .poll(() => page.evaluate(readAllStorage))
    .toContainEqual(expect.stringMatching(/^table drafts/))
  // Whatever a feature may keep tomorrow.
  await page.evaluate(() => localStorage.setItem('new', 'quokka'))

  await signOut(page)
  await page.getByRole('button', { name: '强制退出' }).click()
  await page.waitForURL('**/#/login')
  await page.getByRole('textbox').first().waitFor()
  const left = await page.evaluate(readAllStorage)
  expect(left.filter((line) => line.includes('quokka'))).toEqual([])
  expect(left.filter((line) => !OF_THE_DEVICE.test(line))).toEqual([])
}, 300_000)

test('nothing of the account stays in the files of the client', async () => {
  const email = await addAccount()
  await addPicturedMemo(email)
  const { desktop, page } = await openClientAs(journey.service, email)
  const press = (label: string) =>
    until(label, () =>
      page
        .run((wanted) => {
          const controls = [...document.querySelectorAll<HTMLElement>('button, [role=menuitem]')]
          const control = controls.findLast(({ textContent }) => textContent.includes(wanted))
          control?.click()
          return !!control
        }, label)
        .catch(() => false),
    )
  const filesWith = (text: string) =>
    readdirSync(desktop.display.home, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((file) => join(file.parentPath, file.name))
      .filter((path) => [text, [...text].join('\0')].some((form) => readFileSync(path).includes(form)))
      .map((path) => path.slice(desktop.display.home.length))

  // The small ones that lists show. No text of the picture is left in them.
  const keptPictures = () => filesWith('').filter((path) => path.endsWith('.webp'))
  await expect.poll(keptPictures).not.toEqual([])
  await page.run(() => document.querySelector<HTMLElement>('.memo-more')!.click())
  await press('新窗口打开')
  await desktop.window('pinned-memo', ({ state }) => state.isVisible)

  await page.click('.user-menu-trigger')
  await press('退出')
  await desktop.page(/#\/login/)
  // The web view's databases are empty. When they write over what they once held is their own affair.
  const isDatabase = (path: string) => /\.(sqlite3|localstorage)(-wal)?$/.test(path)
  await expect.poll(() => filesWith('quokka').filter((path) => !isDatabase(path))).toEqual([])
  expect(keptPictures()).toEqual([])
}, 240_000)
