import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, onTestFinished, test } from 'vitest'
import type { MemoImportTask } from '@common/import/task'
import { LOCAL_SIGNING_SECRET } from '@common/pages/configuration'
import { signParameters } from '@common/service/signature'
import { addAccount } from '../../tests/sharing/account'
import { startTestService, type TestService } from '../../tests/support/service'

const ANA = 'ana@example.org'
const IMPORTS = '/api/v2/memo/imports'

let service: TestService
let token: string
afterEach(() => service.close())

async function begin(folder: string | null = null) {
  service = await startTestService({ folder, port: null })
  await service.addAccount({ email: ANA, time_zone: 'America/New_York' })
  token = (await service.signIn(ANA)).access_token
}

async function submit(text: string): Promise<MemoImportTask> {
  const body = new FormData()
  body.append('sign', signParameters({}, LOCAL_SIGNING_SECRET))
  body.append('file', new Blob([text]), 'notes.csv')
  const answer = await service.fetch(IMPORTS, {
    method: 'POST',
    body,
    headers: { authorization: `Bearer ${token}` },
  })
  return ((await answer.json()) as { data: MemoImportTask }).data
}

async function ended({ task_id }: MemoImportTask) {
  const read = async () =>
    (await service.call<MemoImportTask>('GET', `${IMPORTS}/${task_id}`, {}, token)).data
  await expect.poll(async () => (await read()).status, { timeout: 60_000 }).not.toBe('running')
  const { status, success_count, skipped_count, failed_count } = await read()
  return [status, success_count, skipped_count, failed_count]
}

test('notes that say the same are counted, and so are those that share a number', async () => {
  await begin()
  const file = (...rows: string[]) => ['id,content,created_at', ...rows].join('\n')
  expect(await ended(await submit(file(',Gym,', ',Gym,', '7,one,')))).toEqual(['completed', 3, 0, 0])
  expect(await ended(await submit(file(',Gym,', ',Gym,', ',Gym,', '7,one,', '7,one,')))).toEqual([
    'completed',
    1,
    4,
    0,
  ])
  const numberedByDay = file('8,new,2024-01-02', '8,old,2024-01-01')
  expect(await ended(await submit(numberedByDay))).toEqual(['completed', 2, 0, 0])
  expect(await ended(await submit(numberedByDay))).toEqual(['completed', 0, 2, 0])

  const monday = file('1,a,2024-03-04 08:00', '2,b,2024-03-04 09:00')
  expect(await ended(await submit(monday))).toEqual(['completed', 2, 0, 0])
  const renumbered = ['1,c,2024-03-05 08:00', '2,a,2024-03-04 08:00', '3,b,2024-03-04 09:00']
  expect(await ended(await submit(file(...renumbered, '3,d,2024-03-05 09:00')))).toEqual([
    'completed',
    2,
    2,
    0,
  ])
  expect(await ended(await submit(file('1,c changed,2024-03-05 08:00')))).toEqual(['completed', 0, 1, 0])
})

test("dates are the user's, a bad row fails alone, and no row comes twice that is still there", async () => {
  await begin()
  const other = await addAccount(service)
  const foreign = (await service.memos(other)).flatMap(({ files }) => files ?? [])[0]!.id
  const file = `\uFEFFid,content,created_at,file_ids\r\n,winter,2024-01-15 00:30,\r\n7,summer,2024/7/15 0:30,\r\n7,summer,2024/7/15 0:30,\r\n,stolen,,${foreign}\r\n,odd,,x\r\n9,,,\r\n`
  const task = await submit(file)
  expect(await ended(task)).toEqual(['completed_with_errors', 2, 1, 3])
  expect(await ended(await submit(file))).toEqual(['completed_with_errors', 0, 3, 3])
  expect((await service.memos(ANA)).map(({ created_at }) => created_at)).toEqual([
    '2024-01-15 05:30:00',
    '2024-07-15 04:30:00',
  ])
  expect(await ended(await submit('title\nx'))).toEqual(['failed', 0, 0, 0])
  const [deleted] = await service.memos(ANA)
  await service.call('DELETE', `/api/v2/memo/${deleted!.slug}`, {}, token)
  expect(await ended(await submit(file))).toEqual(['completed_with_errors', 1, 2, 3])

  const stranger = (await service.signIn(other)).access_token
  expect((await service.call('GET', `${IMPORTS}/${task.task_id}`, {}, stranger)).data).toBeNull()
  expect(await (await service.fetch('/static/kovra_import_sample.csv')).text()).toContain(
    'content,created_at',
  )
})

test('a second import brings the pictures that the first could not upload, but none that was taken out since', async () => {
  await begin()
  const owner = await addAccount(service)
  token = (await service.signIn(owner)).access_token
  const ids = (await service.memos(owner)).flatMap(({ files }) => files ?? []).map(({ id }) => id)
  const file = (...written: string[]) =>
    ['content,images,file_ids', ...written.map((cell, row) => `post ${row},a.png;b.png,"${cell}"`)].join('\n')
  const posts = async () => (await service.memos(owner)).filter(({ content }) => content.includes('post'))
  const both = ids.slice(0, 2).join()
  await ended(await submit(file('', `${ids[0]}`, both, both)))
  const { slug } = (await posts())[3]!
  await service.call('PUT', `/api/v2/memo/${slug}`, { file_ids: [] }, token)
  expect(await ended(await submit(file(both, both, both, both)))).toEqual(['completed', 2, 2, 0])
  expect((await posts()).map(({ files }) => files?.length)).toEqual([2, 2, 2, 0])
})

test('one date that can only start with its day decides for the whole file', async () => {
  await begin()
  await ended(await submit('content,created_at\none,03/02/2024\ntwo,13/02/2024'))
  expect((await service.memos(ANA)).map(({ created_at }) => created_at)).toEqual([
    '2024-02-03 05:00:00',
    '2024-02-13 05:00:00',
  ])
})

test('tags and addresses before the first block are no mere text', async () => {
  await begin()
  await ended(await submit('content\n#a<br>b\n#c<div>d</div>\n<p>e</p>'))
  const contents = (await service.memos(ANA)).map(({ content }) => content).sort()
  expect(contents).toEqual(['<p>#a<br>b</p>', '<p>#c</p><div>d</div>', '<p>e</p>'])
})

test('a row that is no markup keeps its lines and its code', async () => {
  await begin()
  const cells = [
    'if (a<b && c>d) #x\n<div>\n\nend',
    '1<2',
    '<p>```</p><p>&lt;a&gt;</p>',
    '<p>a</p>\n<ul><li>b</li></ul>',
  ]
  const table = `content\n${cells.map((cell) => `"${cell}"`).join('\n')}`
  await ended(await submit(table))
  const contents = (await service.memos(ANA)).map(({ content }) => content).sort()
  expect(contents).toEqual([
    '<p>1&lt;2</p>',
    ...cells.slice(2).sort(),
    '<p>if (a&lt;b &amp;&amp; c&gt;d) #x</p><p>&lt;div&gt;</p><p></p><p>end</p>',
  ])
})

test('a task goes on after a restart, and counts each row once', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-import-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  await begin(folder)
  const task = await submit(['content', ...Array.from({ length: 1500 }, (_, row) => `row ${row}`)].join('\n'))
  await service.close()
  service = await startTestService({ folder, port: null })
  expect(await ended(task)).toEqual(['completed', 1500, 0, 0])
  expect(await service.memos(ANA)).toHaveLength(1500)
})
