/** Plays a day with the real pages and the real service, and says what came out wrong. */
import { DAY_SECONDS } from '@common/durations'
import type { Fault as ServiceFault } from '../../service/control/faults'
import { setUpAgent } from '../support/agent'
import { until } from '../support/processes'
import { startTestService, type TestService } from '../support/service'
import { play, type UserStep } from './acts'
import { PASSWORD } from './acts/window'
import { TAGS, type Day, type Fault, type Requests, type Step } from './day'
import { Diary } from './diary'
import type { Device, Engine } from './engine'
import { findFaults, type FoundFault } from './findFaults'
import { OtherDevice, type OtherStep } from './otherDevice'
import { MisplacedWord, User } from './user'
import { findStaleViews, readViews, type ShownView } from './views'
import { picturesIn, wordsIn } from './words'

/** Enough for a review, a walk and related memos, and for a list that is longer than the window. */
const MEMO_COUNT = 20
/** The oldest ones lie in the recycle bin. */
const DELETED_COUNT = 3
/** So high that nothing has to be scrolled into sight. */
const [WIDTH, HEIGHT] = [1280, 6000]
/** A page that takes longer is a fault. */
const LOADING_MS = 60_000

export interface Played {
  faults: FoundFault[]
  /** Which steps could be done. */
  done: boolean[]
}

/** One service and one engine for many days. Each day has an account and a device of its own. */
export class World {
  private days = 0

  private constructor(
    private readonly service: TestService,
    private readonly engine: Engine,
  ) {}

  static async start(startEngine: (service: TestService) => Promise<Engine>): Promise<World> {
    const service = await startTestService({ folder: null, port: 0 })
    return new World(service, await startEngine(service))
  }

  async close(): Promise<void> {
    await this.engine.close()
    await this.service.close()
  }

  async play(day: Day): Promise<Played> {
    const faults: FoundFault[] = []
    const done: boolean[] = []
    let device: Device | null = null
    try {
      const email = `ana${++this.days}@example.org`
      await this.setUpAccount(email)
      device = await this.engine.openAs(email, day.keyboard)
      faults.push(...(await this.playOn(device, email, day, done)))
    } catch (error) {
      if (error instanceof MisplacedWord) faults.push({ kind: 'misplaced', what: error.message })
      else faults.push({ kind: 'stuck', what: (error as Error).stack ?? String(error) })
    }
    const errors = (await device?.errors().catch(() => [])) ?? []
    faults.push(...errors.map((what) => ({ kind: 'error' as const, what })))
    await device?.close()
    await this.service.heal()
    return { faults, done }
  }

  private async setUpAccount(email: string): Promise<void> {
    await this.service.addAccount({ email, password: PASSWORD, name: 'Ana' })
    await this.service.addMemos(email, oldMemos())
    await setUpAgent(this.service, email)
    const { access_token } = await this.service.signIn(email)
    await this.service.call('POST', '/api/v1/memories/coldstart', {}, access_token)
  }

  private async playOn(
    device: Device,
    email: string,
    { steps }: Day,
    done: boolean[],
  ): Promise<FoundFault[]> {
    const { service } = this
    const diary = new Diary()
    for (let memo = 0; memo < MEMO_COUNT; memo++) diary.typed.add(`memo${memo}.`)
    for (let memo = MEMO_COUNT - DELETED_COUNT; memo < MEMO_COUNT; memo++) diary.delete([`memo${memo}.`])
    const liveWords = async () =>
      (await service.memos(email)).flatMap(({ deleted_at, content, files }) =>
        deleted_at ? [] : [...wordsIn(content), ...picturesIn(files)],
      )
    const other = await OtherDevice.signIn(service, email, diary)
    const user = new User(device, diary, liveWords)
    await seeFirstMemos(user)

    const visited: string[] = []
    for (const step of steps) {
      if (isOfOther(step)) done.push(await other.play(step, user.edited))
      else if (isOfUser(step)) {
        done.push(await play(user, step))
        // A page that is just loading has none.
        visited.push(await user.page.run(() => location.hash).catch(() => ''))
      } else {
        // Other faults would let some requests pass.
        if (step.do !== 'fault') await service.heal()
        if (step.do !== 'online') await service.fail({ isForPages: true, ...faultOf(step) })
        done.push(true)
      }
      if (step.pause) await new Promise((resolve) => setTimeout(resolve, step.pause))
    }

    await service.heal()
    const wasDone = (act: string) => steps.some((step, index) => step.do.startsWith(act) && done[index])
    const hasTwoPages = wasDone('change-tab') && !device.desktop
    // In another window, too, which opens also where the text can't be reached there. Reading the other views may close
    // the sheet with the editor.
    const mayBeWriting =
      wasDone('change-tab') ||
      steps.some((step) => step.do === 'go-on-beside') ||
      (await user.isThere('.is-editing, .annotate-sheet-editor'))
    let views = await this.readOldPages(user, visited, hasTwoPages)
    // An order is that of the page in which it was chosen, until others are loaded. So is the card of a review.
    if (hasTwoPages && wasDone('sort-')) views = []
    // A search has an order of its own, until it is left.
    if (wasDone('sort-')) views = views.filter(({ address }) => !address.includes('source=search'))
    if (hasTwoPages && wasDone('next-card'))
      views = views.filter(({ address }) => !address.includes('source=notify'))
    // An edit of a memo that another device has deleted becomes a memo of its own when its page is left.
    if (wasDone('other-deletes') && mayBeWriting) views = []
    await device.beginAnew()
    await seeFirstMemos(user)
    await syncAll(user)
    return [...(await findStaleViews(user.page, views)), ...(await findFaults(user, service, email, diary))]
  }

  /** What stands in the pages that have lived through the day. */
  private async readOldPages(user: User, visited: string[], readsOther: boolean): Promise<ShownView[]> {
    const { device } = user
    const read = async (addresses: string[]) => {
      // Memos that are being chosen show less.
      await user.page.run(endSelection)
      return readViews(user.page, addresses)
    }
    await device.desktop?.comeHome()
    await device.resize(WIDTH, HEIGHT)
    await syncAll(user)
    const views = await read(visited)
    if (!readsOther) return views
    // It does not sync now, and must hear of what the first one has brought.
    await device.changePage()
    await device.resize(WIDTH, HEIGHT)
    return [...views, ...(await read([]))]
  }
}

async function seeFirstMemos(user: User): Promise<void> {
  const isThere = await user.waitFor(LOADING_MS, () => !!document.querySelector('.memo-card'))
  if (!isThere) throw new Error('The page has not come to show its memos')
}

const isOfOther = (step: Step): step is OtherStep => step.do.startsWith('other-')
const isOfUser = (step: Step): step is UserStep => !['fault', 'offline', 'online'].includes(step.do)

/** Most of them have a tag. */
const oldMemos = () =>
  Array.from({ length: MEMO_COUNT }, (_, index) => ({
    content: `<p>${index % 5 ? `#${TAGS[index % TAGS.length]} ` : ''}tea and roses</p>${'<p>watered before the rain</p>'.repeat((index % 5) * 4)}<p>memo${index}.</p>`,
    created_at: Math.floor(Date.now() / 1000) - (index + 2) * DAY_SECONDS,
    deleted_at: index >= MEMO_COUNT - DELETED_COUNT,
  }))

const faultOf = (step: Extract<Step, { do: 'fault' | 'offline' }>): ServiceFault =>
  step.do === 'fault'
    ? { ...FAULTS[step.how], path: PATHS[step.requests], times: step.times }
    : { action: 'drop', path: '', times: 1e9 }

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

/**
 * Until the service has everything, and the page is online: on a busy machine it may have waited in vain for an answer,
 * and a click on the button lets it try again.
 */
async function syncAll(user: User): Promise<void> {
  const rest = () => user.waitFor(LOADING_MS, () => !!document.querySelector('.sync-button:not(.is-syncing)'))
  await until('the end of the sync', async () => {
    // One that is under way may not see the last change of the other device.
    await rest()
    await user.page.run(() => document.querySelector<HTMLElement>('.sync-button')?.click())
    await rest()
    const isOffline = await user.isThere('.sync-button[aria-label*="离线"]')
    return !isOffline && (await user.page.run(countQueued)) === 0
  })
}

/** Runs in the page. */
function endSelection(): void {
  const isEnd = ({ innerText }: HTMLElement) => innerText.trim() === '完成'
  if (document.querySelector('.bottom-bar')) [...document.querySelectorAll('button')].find(isEnd)?.click()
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
