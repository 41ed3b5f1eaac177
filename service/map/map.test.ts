/*
 * Runs the whole map job through a test service and checks what a client gets to see. Each test
 * has a fresh service, kept in a shared variable that the restart test replaces midway. The tests
 * cover the quality of the layout, its repeatability, the monthly limit with skipped and failed
 * runs, and a run that is cut off by a restart.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { computeMap, memosOnSubjects, SUBJECTS } from '../../tests/map/subjects'
import { startTestService, type TestService } from '../../tests/support/service'
import type { ControlMemo } from '../control/memos'

let service: TestService
beforeEach(async () => void (service = await startTestService({ folder: null, port: null })))
afterEach(() => service.close())

async function writer(memos: ControlMemo[], email = 'ana@example.com') {
  await service.addAccount({ email })
  await service.addMemos(email, memos)
  return email
}

// 70 memos are all fitted; 1750 are more than the layout's sample of 1500, so the rest go through
// its settling step.
test.each([70, 1750])(
  'of %i untagged memos, those on a subject lie together under its name',
  async (count) => {
    const { points = [], peaks = [] } = await computeMap(service, await writer(memosOnSubjects(count)))
    expect(points).toHaveLength(count)
    // Relies on points keeping the order of the memos, and on the subjects being dealt out in
    // turn.
    const dots = points.map(({ x, y }, index) => ({ x, y, subject: index % SUBJECTS.length }))
    const nearest = (to: { x: number; y: number }) =>
      dots
        .map(({ x, y, subject }) => ({ subject, far: (x - to.x) ** 2 + (y - to.y) ** 2 }))
        .sort((a, b) => a.far - b.far)
    // The dot itself is at distance 0 and comes first, so places 1 to 5 are its true neighbours.
    // Sorting all dots for each one is slow, hence at most 280 are tried.
    const alike = dots.slice(0, 280).flatMap((dot) =>
      nearest(dot)
        .slice(1, 6)
        .map(({ subject }) => subject === dot.subject),
    )
    expect(alike.filter(Boolean).length / alike.length).toBeGreaterThan(0.85)
    // A peak counts if its name is a word of the subject whose dot lies nearest. Other peaks are
    // allowed, but each subject needs one that counts.
    const named = peaks.filter((peak) => SUBJECTS[nearest(peak)[0]!.subject]!.includes(peak.name))
    expect(new Set(named.map((peak) => nearest(peak)[0]!.subject)).size).toBe(SUBJECTS.length)
  },
  180_000,
)

test('the same memos give the same map, and equal or wordless ones have a place', async () => {
  const memos = memosOnSubjects(50).map((memo, index) => ({
    ...memo,
    content: index < 40 ? '<p>coffee</p>' : '<p>…</p>',
  }))
  const placesFor = async (email: string) =>
    (await computeMap(service, await writer(memos, email))).points!.flatMap(({ x, y }) => [x, y])
  const places = await placesFor('ana@example.com')
  // 50 memos with two coordinates each; a NaN would be filtered out and make the list too short.
  expect(places.filter(Number.isFinite)).toHaveLength(100)
  // A second account has no map yet this month, so this is a new computation and not the stored
  // result.
  expect(await placesFor('bo@example.com')).toEqual(places)
}, 60_000)

test('only a run that made a map counts against the month', async () => {
  // One memo below the minimum; the one added next makes it 30.
  const email = await writer(memosOnSubjects(29))
  expect(await computeMap(service, email)).toMatchObject({ status: 'skipped', skipped_reason: 'total_lt_30' })
  await service.addMemos(email, memosOnSubjects(1))
  await service.scriptAi(email, { subject: 'map', error: 'broken' })
  expect(await computeMap(service, email)).toMatchObject({ status: 'failed', error_message: 'broken' })
  expect(await computeMap(service, email)).toMatchObject({ status: 'completed', can_update: false })
  await service.addMemos(email, memosOnSubjects(1))
  // There are 31 memos by now, but the month is used up and the old map of 30 stays.
  expect((await computeMap(service, email)).points).toHaveLength(30)
  await service.advanceClock(31 * 86_400_000)
  expect((await computeMap(service, email)).points).toHaveLength(31)
}, 60_000)

test('a run that the service did not outlive has failed, and can be asked for again', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-map-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  async function restart() {
    await service.close()
    service = await startTestService({ folder, port: null })
  }
  // The first service has no folder, so it is exchanged for one whose data outlives a restart.
  await restart()
  const { access_token } = await service.signIn(await writer(memosOnSubjects(1000)))
  const state = async () => (await service.call('GET', '/api/v1/contour', {}, access_token)).data
  // The run has to be still going when the service closes; a finished one would read as completed.
  await service.call('POST', '/api/v1/contour/compute', { force: false }, access_token)
  expect(await state()).toMatchObject({ can_update: false })
  await restart()
  expect(await state()).toMatchObject({ status: 'failed', can_update: true })
}, 60_000)
