/**
 * The rules that hold for every endpoint and every table, whichever there are. Requests are made from those of a tour
 * (`tests/service/tour.ts`), each at the moment when it would succeed; an endpoint that the tour doesn't pass gets a
 * request without fields. Which fields an endpoint reads is found by watching it.
 */
import type { ScryptOptions } from 'node:crypto'
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { Parameters, ParameterValue } from '@common/service/signature'
import { answerTo, jobsEnded, namesInPath, requestOf, ROUTES, rowsOf } from '../tests/service/steps'
import type { Answer, Step } from '../tests/service/steps'
import { PASSWORD, registerPrograms, takeTour, type Tourist } from '../tests/service/tour'
import { startTestService } from '../tests/support/service'
import { folderOf } from './files/files'
import type { ServiceRequest } from './http/exchange'
import { Database } from './storage/database'

vi.setConfig({ testTimeout: 300_000 })

const fieldsRead = vi.hoisted(() => new Set<string>())
vi.mock('./http/fields', async (original) => {
  const { Fields } = await original<typeof import('./http/fields')>()
  const get = (all: Parameters, name: string) => (fieldsRead.add(name), all[name])
  return {
    Fields: class extends Fields {
      constructor(all: Parameters) {
        super(new Proxy(all, { get }))
      }
    },
  }
})

// Thousands of passwords are tried here.
vi.mock('node:crypto', async (original) => {
  const crypto = await original<typeof import('node:crypto')>()
  const scrypt = (password: string, salt: Buffer, size: number, _: ScryptOptions, done: () => void) =>
    crypto.scrypt(password, salt, size, { N: 2 }, done)
  return { ...crypto, scrypt }
})

/** What anybody may ask: the ways in, and what is the same for all. Everything else must refuse a stranger. */
const PUBLIC = new RegExp(
  [
    '/api/v1/app/(captcha|config)',
    '/api/v2/auth/(refresh|logout|proof|login_verify/(send|confirm))',
    '/api/v2/user/(register|(web/)?login_by_email)',
    '/api/v1/(user/send_verify_code|password/(send_verify_code1234|reset))',
    '/api/v2/(huawei|wechat)_account/(login_by_code|generate_oa_login_qrcode|login_by_oa_qrcode)',
    '/apple_account/login_by_identity_token_web',
    '/api/v1/wechat/jssdk_sign',
    '/api/v1/sdk/doc/(list|detail|search|feedback)',
    '/api/v1/electron/latest|/releases/:file',
    '/terms|/privacy|/annual-report-2025-privacy.html|/favicon.ico|/mcp|/[\\w/-]+\\.csv',
    '/logstores/action_log/track',
  ]
    .map((paths) => ` (${paths})$`)
    .join('|'),
)

/** Read for every request, before its endpoint is called. */
const COMMON_FIELDS = ['tz', 'language']

async function setUp(folder: string | null = null) {
  const opened = vi.spyOn(Database.prototype, 'define')
  const service = await startTestService({ folder, port: null })
  onTestFinished(() => service.close())
  const database = opened.mock.contexts.at(-1) as Database
  await registerPrograms(service)
  // Jobs that find no memos fail by design, and say so.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => logged.mockRestore())

  async function send(step: Step | ServiceRequest): Promise<Answer> {
    const answer = await answerTo(service, 'route' in step ? await requestOf(step) : step)
    await jobsEnded(database)
    return answer
  }
  const writes = () => database.get<{ count: number }>('SELECT total_changes() AS count')!.count
  /** Takes back whatever `run` does. If that has written, `inspect` looks at it first. */
  async function undone<Result>(
    run: () => Result | Promise<Result>,
    inspect?: () => unknown,
  ): Promise<Result> {
    const before = writes()
    database.execute('BEGIN')
    const result = await run()
    if (writes() > before) await inspect?.()
    database.execute('ROLLBACK')
    return result
  }
  const attempt = (step: Step | ServiceRequest, inspect?: () => unknown) => undone(() => send(step), inspect)
  /** `before` is called before each step, and afterwards for each endpoint that the tour has not passed. */
  async function tour(word: string, before?: (step: Step, index: number) => Promise<void>) {
    const steps: Step[] = []
    const tourist = await takeTour(service, word, async (step) => {
      await before?.(step, steps.length)
      steps.push(step)
      return send(step)
    })
    for (const route of ROUTES.keys())
      if (!steps.some((step) => step.route === route)) await before?.(plainStep(route, tourist), -1)
    return { ...tourist, steps }
  }
  /** The fields of a step, and those that its endpoint looks for besides. */
  async function fieldsOf(step: Step): Promise<string[]> {
    fieldsRead.clear()
    await attempt(step)
    const names = [...Object.keys(step.values), ...namesInPath(step.route), ...fieldsRead]
    return [...new Set(names)].filter((name) => !(name in step.keys))
  }
  return { database, logged, send, undone, attempt, tour, fieldsOf }
}

const plainStep = (route: string, { token }: Pick<Tourist, 'token'>): Step => ({
  route,
  values: {},
  keys: { bearer: token },
})

/** Where a value lies in the fields: ['files', '0', 'file_url']. */
type Place = string[]

const placesIn = (value: unknown): Place[] =>
  typeof value === 'object' && value !== null
    ? Object.entries(value).flatMap(([name, inner]) => [
        [name],
        ...placesIn(inner).map((rest) => [name, ...rest]),
      ])
    : []

const valueAt = (values: unknown, place: Place) =>
  place.reduce((value, name) => (value as Parameters | undefined)?.[name], values) as ParameterValue

function withValue(step: Step, place: Place, value: ParameterValue): Step {
  const values = structuredClone(step.values)
  ;(valueAt(values, place.slice(0, -1)) as Parameters)[place.at(-1)!] = value
  return { ...step, values }
}

test('whatever is not public refuses a credential that is missing or wrong, and writes nothing', async () => {
  const { attempt, tour } = await setUp()
  const faults = new Set<string>()
  await tour('quokka', async (step) => {
    if (PUBLIC.test(step.route)) return
    for (const [name, key] of Object.entries(step.keys))
      for (const wrong of ['', `${key}0`]) {
        const stranger = { ...step, keys: { ...step.keys, [name]: wrong } }
        const { isRefusal } = await attempt(stranger, () => faults.add(`${step.route} writes`))
        if (!isRefusal) faults.add(`${step.route} answers without its ${name}`)
      }
  })
  expect([...faults]).toEqual([])
})

test('nobody reads or changes anything with the ids of another account', async () => {
  const { database, send, undone, attempt, tour, fieldsOf } = await setUp()
  const bo = await tour('wombat')
  const secrets = ['quokka', `${folderOf(bo.id + 1)}/`]
  const faults = new Set<string>()

  /** Only where it is undone. */
  function rowsOfOthers(): string {
    database.run('DELETE FROM accounts WHERE id = ?', bo.id)
    // These don't go with him by themselves.
    const isBos = (row: string) =>
      /^(objects|parts|tickets):|ended-session/.test(row) && !secrets.some((s) => row.includes(s))
    return rowsOf(database)
      .filter((row) => !isBos(row))
      .join()
  }
  let anasRows = ''
  async function sendAsBo(step: Step, what: string): Promise<Answer> {
    const answer = await send(step)
    const sent = JSON.stringify(step.values)
    if (secrets.some((secret) => answer.text.includes(secret) && !sent.includes(secret)))
      faults.add(`${step.route} tells something for ${what}`)
    return answer
  }
  const watchingAna = <Result>(route: string, run: () => Promise<Result>) =>
    undone(run, () => rowsOfOthers() === anasRows || faults.add(`${route} changes something of hers`))

  // Ana takes the same tour. Where her request differs from Bo's stand her ids, and Bo sends them just before she does.
  const ids = new Set<string | number>()
  await tour('quokka', async (anas, index) => {
    const bos = bo.steps[index]
    if (!bos || PUBLIC.test(bos.route)) return
    const values = JSON.parse(JSON.stringify(anas.values).replaceAll('quokka', 'wombat')) as Parameters
    if (JSON.stringify(values) === JSON.stringify(bos.values)) return
    anasRows = await undone(rowsOfOthers)
    for (const place of placesIn(values)) {
      const id = valueAt(values, place)
      if ((typeof id !== 'string' && typeof id !== 'number') || id === valueAt(bos.values, place)) continue
      ids.add(id)
      const what = `her ${place.join('.')}`
      const nobodys = typeof id === 'number' ? id + 1000 : id.replace(/(\?.*)?$/, '000')
      // Among his own ids, and among hers.
      for (const step of [bos, { ...bos, values }]) {
        const hers = await watchingAna(step.route, () => sendAsBo(withValue(step, place, id), what))
        const unknown = await attempt(withValue(step, place, nobodys))
        if (hers.verdict !== unknown.verdict) faults.add(`${step.route} knows ${what}`)
      }
    }
  })
  expect(ids.size).toBeGreaterThan(30)

  // Fields that the tour leaves out get every id.
  anasRows = await undone(rowsOfOthers)
  for (const route of [...ROUTES.keys()].filter((route) => !PUBLIC.test(route))) {
    const step = bo.steps.findLast((known) => known.route === route) ?? plainStep(route, bo)
    const names = (await fieldsOf(step)).filter(
      (name) => !(name in step.values) && !COMMON_FIELDS.includes(name),
    )
    await watchingAna(route, async () => {
      await sendAsBo(step, 'no id')
      for (const name of names)
        for (const value of [...ids, [...ids]]) await sendAsBo(withValue(step, [name], value), `her ${name}`)
    })
  }
  expect([...faults]).toEqual([])
})

const ODD_TEXTS = [
  '',
  'a\0b',
  '\ud800',
  '%E0%A4%A',
  '__proto__',
  'constructor',
  `'"*(\\{x}`,
  '9'.repeat(400),
  'x'.repeat(40_000),
  '-99:99',
  '0000-00-00',
  '9999-99-99',
]
const ODD_VALUES: ParameterValue[] = [
  ...[null, true, -1, 0, 1.5, Number.MAX_SAFE_INTEGER, 1e308],
  ...ODD_TEXTS,
  ...[[], ['a\0', '__proto__', 1e308, null, [], {}], {}, { toString: 1 }],
]
const ODD_HEADERS = [
  'authorization',
  'accept-language',
  'time-zone',
  'range',
  'x-client-request-id',
  'content-type',
]
const ODD_BODIES = [
  '',
  '{"a":',
  'null',
  '[1]',
  '"a"',
  '{"__proto__":{"sign":1}}',
  '['.repeat(9999),
  '--x\r\n\0',
]
const ODD_FILES = [
  '',
  '\0\0\0\0',
  Uint8Array.of(0xff, 0xfe, 0xd8),
  'content,created_at\n"open,0000-00-00\n,,,',
]

/** The ways to break a request as a whole. */
async function brokenRequests(step: Step): Promise<ServiceRequest[]> {
  const request = await requestOf(step)
  const [path = '', query] = request.url.split('?')
  const broken = step.route.split(' ')[1]!.replace(/:\w+/g, '%E0%A4%A')
  const urls = [`${broken}?${query}`, `${path}?%E0%A4%A=%&a[]=%00&__proto__[]=1&sign[]=1`]
  const types = ['application/json', 'application/x-www-form-urlencoded', 'multipart/form-data; boundary=x']
  return [
    ...urls.map((url) => ({ ...request, url })),
    ...ODD_HEADERS.map((name) => ({ ...request, headers: { ...request.headers, [name]: '__proto__\xff' } })),
    ...ODD_BODIES.flatMap((body) =>
      types.map((type) => ({
        ...request,
        headers: { ...request.headers, 'content-type': type },
        body: Buffer.from(body),
      })),
    ),
  ]
}

test('malformed input fails no endpoint: not at once, not in its job, and not when it is read again', async () => {
  const { logged, attempt, send, tour, fieldsOf } = await setUp()
  const faults = new Set<string>()
  let trying = ''
  logged.mockImplementation((_, error: Error) => error.name === 'Error' || faults.add(`${trying}: ${error}`))
  const tried = new Set<string>()

  await tour('quokka', async (step) => {
    const { route, keys } = step
    const shape = `${route} ${Object.keys(step.values).join()}`
    if (tried.has(shape)) return
    tried.add(shape)
    const check = ({ status, verdict }: Answer) => status === 500 && faults.add(`${trying}: ${verdict}`)
    const readers = ROUTES.get(route)!.filter((other) => other.startsWith('GET') && !other.includes(':'))
    async function readAgain() {
      for (const reader of readers) check(await send({ route: reader, values: {}, keys }))
    }

    const names = await fieldsOf(step)
    for (const place of [
      ...names.map((name) => [name]),
      ...placesIn(step.values).filter(([, inner]) => inner),
    ]) {
      trying = `${route} with ${place.join('.')}`
      const values = COMMON_FIELDS.includes(place[0]!) ? ['-99:99', '__proto__', { toString: 1 }] : ODD_VALUES
      for (const value of values) check(await attempt(withValue(step, place, value), readAgain))
    }
    for (const name of Object.keys(keys)) {
      trying = `${route} with ${name}`
      for (const text of ODD_TEXTS) check(await attempt({ ...step, keys: { ...keys, [name]: text } }))
    }
    trying = `${route} with its file`
    if (step.file)
      for (const content of ODD_FILES)
        check(await attempt({ ...step, file: new Blob([content], { type: step.file.type }) }))
    trying = `${route}, broken`
    for (const request of await brokenRequests(step)) check(await attempt(request))
  })
  expect([...faults]).toEqual([])
})

test('nothing of an account that has used everything outlasts its deletion, in any table or file', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kovra-safety-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const { database, send, tour } = await setUp(folder)
  await tour('wombat')
  const before = rowsOf(database)
  const ana = await tour('quokka')
  const tableOf = (row: string) => row.split(':', 1)[0]!
  const newRows = () => rowsOf(database).filter((row) => !before.includes(row))
  const filesWithTraces = () =>
    readdirSync(folder, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((file) => join(file.parentPath, file.name))
      .filter((path) => new RegExp(`quokka|${folderOf(ana.id)}/`).test(path + readFileSync(path, 'latin1')))

  // A table that the tour doesn't fill would prove nothing.
  const filled = new Set(newRows().map(tableOf))
  const tables = database.all<{ name: string }>(
    "SELECT name FROM pragma_table_list WHERE type = 'table' AND name NOT LIKE 'sqlite_%' ORDER BY name",
  )
  expect(tables.map(({ name }) => name).filter((name) => !filled.has(name))).toEqual([
    // Only while an import runs.
    'import_files',
    'schema_steps',
  ])
  expect(filesWithTraces().length).toBeGreaterThan(1)

  const farewell = {
    ...plainStep('POST /api/v1/user/destroy', ana),
    values: { email: ana.email, password: PASSWORD },
  }
  // A double click.
  const answers = await Promise.all([send(farewell), send(farewell)])
  expect(answers.map(({ status }) => status)).toEqual([200, 200])
  // What was on its way still comes.
  for (const step of ana.steps) if (!PUBLIC.test(step.route)) await send(step)
  // Her id stays taken, and her devices can still ask whether this is the service that signed them out.
  expect(newRows().filter((row) => !/highest-retired-account|ended-session/.test(row))).toEqual([])
  expect(rowsOf(database)).toEqual(expect.arrayContaining(before))
  expect(filesWithTraces()).toEqual([])
})
