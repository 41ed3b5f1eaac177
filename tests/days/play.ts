/** Plays a day in Chromium with the real pages and the real service, and says what came out wrong. */
import type { Page } from 'playwright-core'
import { DAY_SECONDS } from '@common/durations'
import type { Fault as ServiceFault } from '../../service/control/faults'
import { setUpAgent } from '../support/agent'
import { startTestPages, type TestPages } from '../support/pages'
import { until } from '../support/processes'
import { startTestService, type TestService } from '../support/service'
import { TAGS, type Day, type Fault, type Requests, type Step } from './day'
import { Diary } from './diary'
import { findFaults, type FoundFault } from './findFaults'
import { OtherDevice, type OtherStep } from './otherDevice'
import { MisplacedWord, User } from './user'
import { wordsIn } from './words'

/** Enough for a review, a walk and related memos, and for a list that is longer than the window. */
const MEMO_COUNT = 20
/** The oldest ones lie in the recycle bin. */
const DELETED_COUNT = 3

export interface Played {
  faults: FoundFault[]
  /** Which steps could be done. */
  done: boolean[]
}

/** One service and one browser for many days. Each has an account and a browser profile of its own. */
export class World {
  private days = 0

  private constructor(
    private readonly service: TestService,
    private readonly pages: TestPages,
  ) {}

  static async start(): Promise<World> {
    const service = await startTestService({ folder: null, port: 0 })
    return new World(service, await startTestPages(service))
  }

  async close(): Promise<void> {
    await this.pages.close()
    await this.service.close()
  }

  async play(day: Day): Promise<Played> {
    const email = `ana${++this.days}@example.org`
    try {
      return await playDay(day, email, this.service, this.pages)
    } finally {
      await Promise.all(this.pages.browser.contexts().map((context) => context.close()))
      await this.service.heal()
    }
  }
}

async function playDay(
  { steps }: Day,
  email: string,
  service: TestService,
  pages: TestPages,
): Promise<Played> {
  const diary = new Diary()
  const done: boolean[] = []
  const faults: FoundFault[] = []
  try {
    await service.addAccount({ email, name: 'Ana' })
    await service.addMemos(email, oldMemos())
    await setUpAgent(service, email)
    for (let memo = 0; memo < MEMO_COUNT; memo++) diary.typed.add(`memo${memo}.`)
    for (let memo = MEMO_COUNT - DELETED_COUNT; memo < MEMO_COUNT; memo++) diary.delete([`memo${memo}.`])
    const liveWords = async () =>
      (await service.memos(email)).flatMap(({ deleted_at, content }) => (deleted_at ? [] : wordsIn(content)))
    const other = await OtherDevice.signIn(service, email, diary)
    const first = await pages.openAs(email, await newPlainPage(pages))
    first
      .context()
      .on('weberror', (error) =>
        faults.push({ kind: 'error', what: error.error().stack ?? String(error.error()) }),
      )
    await first.locator('.memo-card').first().waitFor({ timeout: 30_000 })
    const user = User.begin(first, pages.address, service.address, diary, liveWords)

    for (const step of steps) {
      if (step.do === 'fault') {
        await service.fail({ ...FAULTS[step.how], path: PATHS[step.requests], times: step.times })
        done.push(true)
      } else if (isOfOther(step)) done.push(await other.play(step, user.edited))
      else done.push(await user.play(step).catch(onError))
      if (step.pause) await new Promise((resolve) => setTimeout(resolve, step.pause))
    }

    await service.heal()
    first.context().setDefaultTimeout(30_000)
    await first.context().unrouteAll()
    for (const page of first.context().pages())
      if (page !== first) await page.close({ runBeforeUnload: true })
    await first.setViewportSize({ width: 1280, height: 6000 })
    await first.goto('about:blank')
    await first.goto(`${pages.address}/#/mine`)
    await first.locator('.memo-card').first().waitFor({ timeout: 30_000 })
    await syncAll(first)
    user.page = first
    faults.push(...(await findFaults(user, service, email, diary)))
  } catch (error) {
    if (!(error instanceof MisplacedWord)) throw error
    faults.push({ kind: 'misplaced', what: error.message })
  }
  return { faults, done }
}

/** Without a graphics card, blurred backgrounds and endless motions cost more than all the rest of a day. */
async function newPlainPage({ browser }: TestPages): Promise<Page> {
  const profile = await browser.newContext({ reducedMotion: 'reduce' })
  await profile.addInitScript(() => {
    const style = document.createElement('style')
    style.textContent = '* { backdrop-filter: none !important; animation-iteration-count: 1 !important }'
    addEventListener('DOMContentLoaded', () => document.head.append(style))
  })
  return profile.newPage()
}

/** A control may go in the moment in which somebody reaches for it. */
function onError(error: Error): boolean {
  if (error instanceof MisplacedWord) throw error
  if (/Timeout|not attached|detached|not visible/i.test(error.message)) return false
  throw error
}

const isOfOther = (step: Step): step is OtherStep => step.do.startsWith('other-')

const oldMemos = () =>
  Array.from({ length: MEMO_COUNT }, (_, index) => ({
    content: `<p>#${TAGS[index % TAGS.length]} tea and roses</p>${'<p>watered before the rain</p>'.repeat(index % 5)}<p>memo${index}.</p>`,
    created_at: Math.floor(Date.now() / 1000) - (index + 2) * DAY_SECONDS,
    deleted_at: index >= MEMO_COUNT - DELETED_COUNT,
  }))

const PATHS: Record<Requests, string> = {
  memos: '/api/v[12]/memo(/[^/]+)?$',
  pulls: '/memo/(latest_)?updated',
  review: 'notify',
  related: 'recommended',
  tags: '/tag',
  agent: '/agent/',
}

const FAULTS: Record<Fault, Pick<ServiceFault, 'action' | 'value'>> = {
  drop: { action: 'drop' },
  lose: { action: 'lose' },
  late: { action: 'delay', value: 1500 },
  refuse: { action: 'code', value: -1 },
  error: { action: 'status', value: 502 },
}

/** Until the service has everything. */
async function syncAll(page: Page): Promise<void> {
  await until('the end of the sync', async () => {
    const button = page.locator('.sync-button:not(.is-syncing)')
    if (!(await button.count())) return false
    await button.dispatchEvent('click')
    await button.waitFor({ timeout: 30_000 })
    return (await page.evaluate(countQueued)) === 0
  })
}

/** Runs in the page: how many changes wait for the service. */
const countQueued = () =>
  new Promise<number>((resolve, reject) => {
    const opening = indexedDB.open('kovra')
    opening.onerror = reject
    opening.onsuccess = () => {
      const reading = opening.result.transaction(['memo_actions', 'tag_actions'])
      const counts = ['memo_actions', 'tag_actions'].map((table) => reading.objectStore(table).count())
      reading.oncomplete = () => {
        opening.result.close()
        resolve(counts.reduce((sum, { result }) => sum + result, 0))
      }
    }
  })
