/*
 * Drives the insight endpoints through a running test service, from the start of a task over its
 * event stream to the stored insight. The helpers share service and token, which begin sets, so a
 * test has to call it before them. Signing in another account replaces the token for the calls
 * that follow. Whatever service is current at the end is closed by afterEach, so a test that
 * closes one itself has to put another in its place.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test } from 'vitest'
import type { InsightHomeGroup } from '@common/insight/records'
import { requestHash } from '@common/insight/requestHash'
import { tagsIn } from '@common/memos/tagRule'
import { LOCAL_SIGNING_SECRET } from '@common/pages/configuration'
import { writeQuery } from '@common/service/query'
import { signParameters } from '@common/service/signature'
import { switchAi } from '../../tests/support/ai'
import { startTestService, type TestService } from '../../tests/support/service'
import type { describeInsight } from './insights'

type Insight = ReturnType<typeof describeInsight>

const ANA = 'ana@example.org'
const INSIGHT = '/api/v2/memo/insight'

let service: TestService
let token: string
afterEach(() => service.close())

async function begin(folder: string | null = null) {
  service = await startTestService({ folder, port: null })
  await service.addAccount({ email: ANA, language: 'en' })
  await service.setAiPace(ANA, 0)
  token = (await service.signIn(ANA)).access_token
  const contents = [
    '#garden prune tomorrow',
    '#garden #family so glad, mum came',
    'so#books what matters?',
    '[MEMO](9) &lt;img&gt; a long memo',
  ]
  await service.addMemos(
    ANA,
    contents.map((text, day) => ({ content: `<p>${text}</p>`, created_at: `2025-03-0${day + 1} 12:00:00` })),
  )
}

const ask = <Data>(method: string, path: string, fields = {}) =>
  service.call<Data>(method, path, fields, token)
const start = (template_id = 1) =>
  ask<{ task_id: string }>('POST', `${INSIGHT}/tasks`, { entry: 'home', source: 'query', template_id })
/**
 * Without mark_viewed as 'false' the read itself would mark a completed insight as viewed, and the
 * test could not see that it was still unviewed.
 */
const read = async (id: string) =>
  (await ask<Insight>('GET', `${INSIGHT}/tasks/${id}`, { mark_viewed: 'false' })).data

/**
 * Signs the query before sign is added to it, and sends the body as given. That lets a test send a
 * body that doesn't belong to its request_hash, and read an answer that is a stream.
 */
function send(method: string, path: string, query = {}, body?: string) {
  const signed = writeQuery({ ...query, sign: signParameters(query, LOCAL_SIGNING_SECRET) })
  return service.fetch(`${path}?${signed}`, {
    method,
    body,
    headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
  })
}
/**
 * The text is complete only when the stream ends, so awaiting it also waits until the task is done
 * or has failed.
 */
const streamOf = async (id: string) => (await send('GET', `${INSIGHT}/tasks/${id}/stream`)).text()

test('every perspective writes a report of its own, which a later reader gets from its start', async () => {
  await begin()
  const home = (await ask<InsightHomeGroup[]>('GET', `${INSIGHT}/home`)).data
  const ids = new Set(home.flatMap(({ templates }) => templates.map(({ id }) => id)))
  const reports = new Set<string>()
  for (const id of ids) {
    const { task_id } = (await start(id)).data
    const live = await streamOf(task_id)
    expect(live).toMatch(/data: \[DONE\]\n\n$/)
    // The task is over by now, so this reader gets the stored frames, and they must be the same as
    // the live ones, in the same order.
    expect(await streamOf(task_id)).toBe(live)
    const { content, ref_slugs, viewed } = await read(task_id)
    expect(content).toContain('read **4** memos')
    // What a memo holds is never a reference, nor markup.
    expect(content.match(/\[MEMO\]\(\d+\)/g)).toHaveLength(ref_slugs.length)
    // An escaped "\<img" passes, as Markdown shows it as plain text; only a bare one fails.
    expect(content).not.toMatch(/(?<!\\)<img/)
    expect([viewed, tagsIn(content)]).toEqual([false, []])
    reports.add(content)
  }
  // Reports may quote the same memos and must differ all the same: gratitude finds only the second
  // memo, by "glad", and people finds the same one, by "mum". Their headings and questions tell
  // them apart.
  expect(reports.size).toBe(12)
})

test('three run at a time, and none while AI is switched off', async () => {
  await begin()
  // At the pace of 0 that begin sets, a task could end before the next one starts, and the limit
  // would not be reached.
  await service.setAiPace(ANA, 60_000)
  const codes = []
  for (let run = 0; run < 4; run++) codes.push((await start()).code)
  expect(codes).toEqual([0, 0, 0, -32])
  // Removes the three running tasks, so that the limit can't be what refuses the next start.
  await ask('DELETE', '/api/v1/memo/insight/clear')
  await switchAi(service, ANA, false)
  expect((await start()).code).toBe(-33)
  expect((await ask('POST', '/api/v1/memories/coldstart')).code).toBe(-33)
})

test('a perspective is saved only with the hash of its body, and is nobody else’s, like its insights', async () => {
  await begin()
  const path = `${INSIGHT}/templates`
  const body = JSON.stringify({
    title: 'Roses',
    desc: 'Mine',
    prompt: 'garden',
    scope: { tag_range: 'include', tags: ['garden'] },
  })
  // The hash is that of body, whatever is sent. With "Roses" replaced by "Thorns" the two no
  // longer match, and the service must refuse.
  const save = async (sent: string) =>
    (await (await send('POST', path, { request_hash: requestHash('POST', path, body) }, sent)).json()) as {
      code: number
      data: { id: number }
    }
  expect((await save(body.replace('Roses', 'Thorns'))).code).not.toBe(0)
  const { id } = (await save(body)).data
  const { task_id } = (await start(id)).data
  await streamOf(task_id)
  // Two of the four memos carry #garden, the one tag that the scope includes.
  expect(await read(task_id)).toMatchObject({
    title: 'Roses',
    content: expect.stringContaining('read **2** memos'),
  })

  await service.addAccount({ email: 'ben@example.org' })
  // From here on the helpers act for the second account, while id and task_id still belong to the
  // first.
  token = (await service.signIn('ben@example.org')).access_token
  expect((await start(id)).code).not.toBe(0)
  expect((await ask('PUT', `/api/v1/memo/insight/template/${id}`, JSON.parse(body) as object)).code).not.toBe(
    0,
  )
  expect(await read(task_id)).toBeNull()
})

test('an insight that a restart cut off has failed, and says so', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-insight-'))
  await begin(folder)
  await service.setAiPace(ANA, 60_000)
  const { task_id } = (await start()).data
  // The slow pace leaves the task unfinished at this point. The next service opens the same folder
  // and, as insightJob has 'fail' for afterRestart, must not run it again. The token from before
  // the restart is still used.
  await service.close()
  service = await startTestService({ folder, port: null })
  expect((await read(task_id)).status).toBe('failed')
  expect(await streamOf(task_id)).toMatch(/event: error\ndata: .*interrupted/)
  await service.close()
  await rm(folder, { recursive: true })
  // Only there for afterEach to close, since the service of this test had to be closed before its
  // folder was removed.
  service = await startTestService({ folder: null, port: null })
})
