/**
 * The measured page. It asks what to do, does it with the client's own data layer and then with the bare
 * platform, reports, and loads itself anew for the next step: each begins in a page that has done nothing.
 */
import { createClient, type Client } from '@web/data/client'
import { browserEnvironment } from '@web/services/browserEnvironment'
import { openHostBridge } from '@web/services/hostBridge'
import { createTestPage } from '@web/services/testing/testPage'
import { openDatabase, pullBare, readSchema, run, type Exchange } from './dataFloor'

interface Step {
  name: keyof typeof steps | 'end'
  auth?: unknown
}

/**
 * A time of 0 stands for a side that this step did not measure; the bench leaves it out.
 */
interface Measure {
  name: string
  ms: number
  floorMs: number
}

/**
 * What the client has requested since the page loaded or the list was last emptied. The floors
 * send the same requests again, so both sides ask the service for the same things.
 */
const exchanges: Exchange[] = []

function openClient(): Client {
  const environment = browserEnvironment(openHostBridge())
  const client = createClient(
    {
      ...environment,
      // Notes the arguments before passing them on, so a request that fails is in the list too.
      fetch: (input, options) => {
        exchanges.push([input, options])
        return environment.fetch(input, options)
      },
    },
    createTestPage(),
  )
  void client.authSession.bootstrap()
  return client
}

async function time(action: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await action()
  return performance.now() - start
}

/** The middle of several tries, since machines are noisy. */
async function middle(tries: number, action: () => Promise<unknown>): Promise<number> {
  const times: number[] = []
  for (let index = 0; index < tries; index++) times.push(await time(action))
  // Sorting needs the comparison, as the default order is that of text. With 9 tries this is the
  // fifth time.
  return times.sort((a, b) => a - b)[Math.floor(tries / 2)]!
}

/**
 * Parses every answer as JSON, which works for steps without one because the server then sends
 * null.
 */
const tell = (path: string, body: unknown = {}) =>
  fetch(path, { method: 'POST', body: JSON.stringify(body) }).then((answer) => answer.json())

const PAGE = 20

/**
 * The keys are the names that the server hands out in '/next', so a step renamed here must be
 * renamed in the lists of the benches as well.
 */
const steps = {
  async 'first pull'({ auth }: Step): Promise<Measure[]> {
    // The data layer syncs only for a user whom the page knows.
    localStorage.setItem('me', JSON.stringify({ id: 1 }))
    const client = openClient()
    client.authSession.applyAuth(auth as never)
    const ms = await time(() => client.DBUtil.syncWithPromise())
    // A copy, so that requests the client makes later do not join those that are replayed. The
    // schema is read before the clock starts, as it is no part of the work compared.
    const requests = [...exchanges]
    const createTables = await readSchema()
    const floorMs = await time(() => pullBare(createTables, requests))
    return [{ name: 'first pull', ms, floorMs }]
  },

  async 'first list'(): Promise<Measure[]> {
    const client = openClient()
    const ms = await time(() => client.DBUtil.getMemos({ limit: PAGE }))
    return [{ name: 'first list', ms, floorMs: 0 }]
  },

  async 'first list, bare'(): Promise<Measure[]> {
    const floorMs = await time(async () => {
      const database = await openDatabase('kovra')
      const index = database
        .transaction('memos')
        .objectStore('memos')
        .index('[deleted_at_long+created_at_long]')
      // An array sorts above any number in an indexed-database key, so this range holds all rows
      // whose deleted_at_long is 0, whatever their creation time. 'prev' starts with the newest.
      const request = index.openCursor(IDBKeyRange.bound([0], [0, []]), 'prev')
      await new Promise<void>((resolve) => {
        let read = 0
        // The cursor moves on 19 times and stops at the twentieth row, or earlier when its result
        // is null because the rows have run out.
        request.onsuccess = () => (request.result && ++read < PAGE ? request.result.continue() : resolve())
      })
    })
    return [{ name: 'first list', ms: 0, floorMs }]
  },

  async warm(): Promise<Measure[]> {
    const client = openClient()
    const { DBUtil, context } = client
    // The first search loads the texts.
    await DBUtil.getMemos({ search: 'zebra' })
    const { memos } = await DBUtil.getMemos({ limit: PAGE })
    const keys = memos.map(({ id }) => id!)
    const database = await openDatabase('kovra')
    // The floor of a list: the same 20 rows fetched by their keys in one transaction, without the
    // work of finding them.
    const readPage = () => {
      const store = database.transaction('memos').objectStore('memos')
      return Promise.all(keys.map((key) => run(store.get(key))))
    }
    const pageMs = await middle(9, readPage)
    const measures: Measure[] = []
    const add = (name: string, ms: number, floorMs: number) => measures.push({ name, ms, floorMs })

    add('tag list', await middle(9, () => DBUtil.getMemos({ tag: 'work', limit: PAGE })), pageMs)
    const texts = await allTexts(database)
    const word = '会议'
    // A bare search has to look through every text and then read one page, so the floor is the sum
    // of both.
    const scanMs = await middle(9, async () => texts.filter((text) => text.includes(word)).length)
    add('text search', await middle(9, () => DBUtil.getMemos({ search: word, limit: PAGE })), scanMs + pageMs)
    // Lets go of the texts before the writes are timed.
    texts.length = 0

    // The id is left out, as add() would refuse one that is taken, and the slug is new on each
    // call. It counts as done when the transaction has completed, with both rows in it.
    const bareWrite = () => {
      const { id: _id, ...memo } = memos[0]!
      const transaction = database.transaction(['memos', 'memo_actions'], 'readwrite')
      const slug = `bare${performance.now()}${Math.random()}`
      transaction.objectStore('memos').add({ ...memo, slug })
      transaction.objectStore('memo_actions').add({ slug, action: 'none', content: memo.content })
      return new Promise((resolve) => (transaction.oncomplete = resolve))
    }
    const content = '<p>#work a new thought</p>'
    add(
      'write one memo',
      await middle(15, () => DBUtil.addMemo({ content }, true)),
      await middle(15, bareWrite),
    )
    // The writes above leave rows in this table; without them the syncs below deal with the one
    // change alone.
    await context.database.memo_actions.clear()

    const syncs: number[] = []
    const floors: number[] = []
    // This sync is not timed: it fetches what is still outstanding, so that each round starts
    // level with the service.
    await DBUtil.syncWithPromise()
    for (let round = 0; round < 7; round++) {
      await tell('/change')
      // Emptied after the change is made and before the sync, so the floor repeats the requests of
      // this round only.
      exchanges.length = 0
      syncs.push(await time(() => DBUtil.syncWithPromise()))
      const requests = [...exchanges]
      floors.push(
        await time(async () => {
          for (const [address, options] of requests) await (await fetch(address, options)).json()
          await bareWrite()
        }),
      )
      await context.database.memo_actions.clear()
    }
    // Index 3 is the middle of the seven rounds above; change both together.
    const middleOf = (times: number[]) => times.sort((a, b) => a - b)[3]!
    add('one-change sync', middleOf(syncs), middleOf(floors))
    return measures
  },

  /** Holds a page whose index is loaded, so that its memory can be read from outside. */
  async memory(): Promise<Measure[]> {
    const { DBUtil } = openClient()
    await DBUtil.getMemos({ search: 'zebra', limit: PAGE })
    await DBUtil.getMemos({ limit: PAGE })
    return []
  },
}

/**
 * Reads on from the last id, which the open bound excludes, until a batch is empty: 2500 memos
 * take four reads, of 1000, 1000, 500 and none.
 */
async function allTexts(database: IDBDatabase): Promise<string[]> {
  const texts: string[] = []
  for (let last = 0; ;) {
    const store = database.transaction('memos').objectStore('memos')
    const batch = await run(store.getAll(IDBKeyRange.lowerBound(last, true), 1000))
    if (!batch.length) return texts
    for (const { content } of batch) texts.push(content)
    last = batch.at(-1).id
  }
}

/**
 * Kept outside next() so that the failure report can name the step.
 */
let step: Step

async function next(): Promise<void> {
  step = (await tell('/next')) as Step
  if (step.name === 'end') return
  await tell('/result', await steps[step.name](step))
  // The result has been answered by now, so the reload cannot cut it off. The memory step stays,
  // since its page is to be measured as it stands.
  if (step.name !== 'memory') location.reload()
}

next().catch((error: Error & { error?: Error }) =>
  tell('/failed', `${step.name}: ${error.message}\n${(error.error ?? error).stack}`),
)
