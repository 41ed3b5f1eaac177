// Renames a tag of every fifth memo, and writes notes on two devices meanwhile: `npm run bench -- large-tag`. It tells how
// long the notes take to the service and to the other device, and how long the page doesn't answer at a stretch.
import { setTimeout as pause } from 'node:timers/promises'
import { makeMemos } from './dataMemos.mjs'
import { EMAIL, withOwnService } from './ownService.mjs'

const TAG = 'everywhere'
const NEW_NAME = 'wherever'
/** One of so many memos has the tag. */
const TAGGED = 5
/** Between two notes. */
const PAUSE_MS = 5000
/** The renamed memos are still sent when the last one is changed. */
const NOTES_AFTERWARDS = 5
const ARRIVAL_MS = 60_000
const FIRST_LOAD_MS = 15 * 60_000

/** Runs in the page: remembers when each note is shown first, and the longest time in which nothing else had its turn. */
function watchPage() {
  const watched = { shown: /** @type {Record<string, number>} */ ({}), longest: 0 }
  let last = performance.now()
  setInterval(() => {
    watched.longest = Math.max(watched.longest, performance.now() - last)
    last = performance.now()
  }, 10)
  // Nobody waits for a note of another device without asking for it.
  const syncButton = /** @type {HTMLElement} */ (document.querySelector('.sync-button'))
  setInterval(() => syncButton.click(), 1000)
  setInterval(() => {
    for (const card of document.querySelectorAll('.memo-card')) {
      const [note] = /(here|there)-\d+-/.exec(card.textContent ?? '') ?? []
      if (note) watched.shown[note] ??= Date.now()
    }
  }, 100)
  return watched
}

export default async function measureLargeTag({ engines, sizes, report }) {
  if (!engines.includes('chromium')) return
  for (const size of sizes)
    await withOwnService((service, pages, profile) => measure({ size, service, pages, profile, report }))
}

async function measure({ size, service, pages, profile, report }) {
  const memos = makeMemos(size).map(({ content, created_at }, index) => ({
    content: index % TAGGED ? content : content.replace('<p>', `<p>#${TAG} `),
    created_at,
  }))
  await service.addMemos(EMAIL, memos)
  const page = await pages.openAs(EMAIL, await profile.newPage())
  const other = await pages.openAs(EMAIL)
  const watch = async (page) => {
    await page.locator('.memo-card').first().waitFor()
    await page.locator('.sync-button:not(.is-syncing)').waitFor({ timeout: FIRST_LOAD_MS })
    return page.evaluateHandle(watchPage)
  }
  const [here, there] = await Promise.all([page, other].map(watch))

  const row = page.getByRole('treeitem', { name: `${TAG}，` })
  await row.first().click({ button: 'right' })
  await page.getByRole('menuitem', { name: '编辑名称/图标' }).click()
  await page.getByRole('textbox', { name: '标签名称' }).fill(NEW_NAME)
  await service.forgetRequests()
  await here.evaluate((watched) => void (watched.longest = 0))
  const startedAt = Date.now()
  await page.keyboard.press('Enter')

  const sentAt = {}
  let [renamedAt, afterwards] = [0, 0]
  const renamed = row.waitFor({ state: 'detached', timeout: 0 }).then(async () => {
    renamedAt = Date.now()
    // Now it shows only the notes of the tag.
    await page.evaluate(() => void (location.hash = '#/mine'))
  })
  for (let count = 0; afterwards < NOTES_AFTERWARDS; count++) {
    if (renamedAt) afterwards++
    await page.locator('.memo-list-editor .ProseMirror').click()
    await page.keyboard.type(`here-${count}- `)
    sentAt[`here-${count}-`] = Date.now()
    await page.keyboard.press('Control+Enter')
    sentAt[`there-${count}-`] = Date.now()
    await service.addMemos(EMAIL, [{ content: `<p>there-${count}- </p>` }])
    await pause(PAUSE_MS)
  }
  await renamed

  const notesFrom = (side) => Object.keys(sentAt).filter((note) => note.startsWith(side))
  /** When each note of a side was shown, once all of them are. */
  const timesShown = async (watched, side) => {
    for (const end = Date.now() + ARRIVAL_MS; ; await pause(200)) {
      const shown = await watched.evaluate(({ shown }) => shown)
      const missing = notesFrom(side).filter((note) => !shown[note])
      if (!missing.length) return shown
      if (Date.now() > end) throw new Error(`Never shown: ${missing.join(' ')}`)
    }
  }
  const [shownHere, shownThere] = await Promise.all([timesShown(here, 'there'), timesShown(there, 'here')])
  const requests = (await service.requests()).map(({ body, at }) => ({ text: JSON.stringify(body), at }))
  const storedAt = (note) => requests.find(({ text }) => text.includes(note)).at
  const slowest = (side, arrival) => Math.max(...notesFrom(side).map((note) => arrival(note) - sentAt[note]))
  const measures = {
    'a large tag is renamed': renamedAt - startedAt,
    'a note written meanwhile is on the service': slowest('here', storedAt),
    'a note written meanwhile is on another device': slowest('here', (note) => shownThere[note]),
    'a note of another device is here': slowest('there', (note) => shownHere[note]),
    'the longest time in which the page does not answer': await here.evaluate(({ longest }) => longest),
  }
  for (const [name, ms] of Object.entries(measures)) report({ name, size, ms: Math.round(ms) })
}
