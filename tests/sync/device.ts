/** One device: a browser with its windows, its clock, and a connection on which things go wrong. */
import { Dexie, type DBCore, type Middleware } from 'dexie'
import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { createClient, type Client } from '@web/data'
// Pages load these when they are first needed. The clock here doesn't wait for that.
import '@web/data/memos/importMemos'
import '@web/data/memos/restoredVersions'
import '@web/data/sync/bringMemos'
import {
  SimulatedBrowser,
  createTestPage,
  testConfiguration,
  type SimulatedClock,
  type SimulatedWindow,
} from '@web/services/testing'
import type { TestService } from '../support/service'
import type { Chance } from './chance'
import type { Fault } from './schedule'

export interface OpenWindow {
  client: Client
  window: SimulatedWindow
}

const SLOW_ANSWER_MS = 30_000

export class Device {
  readonly windows: OpenWindow[] = []
  /** What goes wrong with the next requests; gaps stand for those that go well. */
  readonly faults: (Fault | undefined)[] = []
  isConnected = true
  isFull = false
  mostRequestsAtOnce = 0
  private requestsUnderWay = 0
  private readonly browser: SimulatedBrowser
  private readonly database = { indexedDB: new IDBFactory(), IDBKeyRange }

  constructor(
    private readonly service: Pick<TestService, 'fetch' | 'signIn'>,
    private readonly clock: SimulatedClock,
    private readonly chance: Chance,
    clockError: number,
  ) {
    const fetch: typeof globalThis.fetch = async (...request) => {
      this.mostRequestsAtOnce = Math.max(this.mostRequestsAtOnce, ++this.requestsUnderWay)
      return this.send(...request).finally(() => this.requestsUnderWay--)
    }
    // One on this machine could be reached without a connection.
    const configuration = testConfiguration({ serviceAddress: 'https://service.example' })
    this.browser = new SimulatedBrowser({ clock: clock.shiftedBy(clockError), fetch, configuration })
  }

  async signIn(user: { id: number; email: string }): Promise<void> {
    this.browser.stored.set('me', JSON.stringify(user))
    const { client } = this.openWindow()
    client.authSession.applyAuth(await this.service.signIn(user.email))
  }

  openWindow(): OpenWindow {
    const user = JSON.parse(this.browser.stored.get('me')!) as { id: number }
    const window = this.browser.openWindow({
      database: this.database,
      random: { number: this.chance.number, uuid: this.chance.uuid },
    })
    const client = createClient(window, createTestPage(user))
    client.context.database.use(this.refuseWritesWhenFull)
    const opened = { client, window }
    this.windows.push(opened)
    void client.authSession.bootstrap()
    if (!this.isConnected) window.signal('offline')
    void client.networkManager.init()
    return opened
  }

  /** Ends a window at once, whatever it is doing. */
  closeWindow(index: number): void {
    const [closed] = this.windows.splice(index, 1)
    closed?.client.close()
    closed?.window.close()
  }

  connect(isConnected: boolean, isNoticed = true): void {
    this.isConnected = isConnected
    if (isNoticed) for (const { window } of this.windows) window.signal(isConnected ? 'online' : 'offline')
  }

  private readonly refuseWritesWhenFull: Middleware<DBCore> = {
    stack: 'dbcore',
    name: 'fullDisk',
    // Closest to the platform.
    level: -10,
    create: (core) => ({
      ...core,
      table: (name) => {
        const table = core.table(name)
        return {
          ...table,
          mutate: (request) => {
            const isNew = request.type === 'add' || request.type === 'put'
            if (!this.isFull || !isNew) return table.mutate(request)
            return Dexie.Promise.reject(new Dexie.QuotaExceededError('The disk is full')) as ReturnType<
              typeof table.mutate
            >
          },
        }
      },
    }),
  }

  private async send(...[address, options]: Parameters<typeof fetch>): Promise<Response> {
    const fault = this.faults.shift()
    await this.wait(fault === 'delay' ? SLOW_ANSWER_MS : 10 + this.chance.below(200))
    if (!this.isConnected || fault === 'drop') throw new TypeError('Failed to fetch')
    if (fault === 'error') return new Response('Bad gateway', { status: 502 })
    // Rejecting the renewal of a token would end the session, which is another story.
    if (fault === 'reject' && !String(address).includes('/auth/'))
      return Response.json({ code: -10, message: 'Sign in again', data: null })
    // Without the page's signal: what is on its way arrives, whether or not somebody still waits.
    const response = await this.service.fetch(address, { ...options, signal: null })
    await this.wait(10 + this.chance.below(200))
    if (!this.isConnected || fault === 'lose') throw new TypeError('Failed to fetch')
    return response
  }

  private wait(duration: number): Promise<void> {
    return new Promise((resolve) => void this.clock.setTimeout(resolve, duration))
  }
}
