/** Plays a schedule with whole clients against the real local service, and says what came out wrong. */
import type { ServiceMemo, ServiceMemoVersion } from '@common/service/records'
import { isLive, type MemoRecord } from '@web/data'
import { SimulatedClock } from '@web/services/testing'
import { startTestService, type TestService } from '../support/service'
import { Chance } from './chance'
import { Device, type OpenWindow } from './device'
import { findFaults, type FoundFault } from './findFaults'
import { GoneForGood, type Holding } from './goneForGood'
import type { Schedule, Step, Tag, TagAct } from './schedule'
import { changesOf, isOffered, shownOn } from './shownAlone'

const EMAIL = 'ana@example.org'

/** What people did, as they saw it. */
class Diary {
  /** Every text that was written, with the one that its author had before them. */
  readonly texts = new Map<string, string | null>()
  /** Those that the client said it had stored. A window that closes says nothing. */
  readonly stored = new Set<string>()
  /** Texts that stand in two memos since their editor outlasted the first. */
  readonly copied = new Set<string>()
  readonly attachmentSizes = new Set<number>()
  readonly deleted = new Set<number>()
  readonly restored = new Set<number>()
  /** Texts that stood in a memo as somebody deleted it. */
  readonly binned = new Set<string>()
  /** Texts that their reader gave up for good, or for an earlier version. */
  readonly givenUp = new Set<string>()
}

export interface World {
  devices: Device[]
  service: TestService
  diary: Diary
  gone: GoneForGood
}

/** Rounds of syncs after which everything must have settled. */
const MOST_ROUNDS = 6

export async function playSchedule({ seed, clocks, steps }: Schedule): Promise<FoundFault[]> {
  const clock = new SimulatedClock()
  const chance = new Chance(seed ^ 0x5bd1e995)
  const randomBytes = (size: number) => Uint8Array.from({ length: size }, () => chance.below(256))
  const service = await startTestService({ folder: null, port: null, clock, randomBytes })
  const user = await service.addAccount({ email: EMAIL, name: 'Ana' })
  const gone = new GoneForGood(holdingsOf)
  const devices = clocks.map(
    (error) => new Device(gone.watch(service, EMAIL), clock, new Chance(chance.below(2 ** 31)), error),
  )
  const world: World = { devices, service, diary: new Diary(), gone }
  const faults: FoundFault[] = []
  try {
    for (const device of devices) await device.signIn({ ...user, email: EMAIL })
    await clock.advance(3000)
    const players = new Player(world, clock)
    const alone = devices.length === 1 ? devices[0]! : null
    for (const step of steps) {
      if (alone) faults.push(...(await playAlone(step, alone, players, clock)))
      else {
        void players.start(step)
        if (step.pause < 10) await turnEventLoop(step.pause)
        else await clock.advance(step.pause)
      }
    }
    await clock.advance(10_000)

    for (const device of devices) {
      device.faults.length = 0
      device.isFull = false
      device.connect(true)
    }
    await clock.advance(60_000)
    faults.push(...players.errors)
    // Everybody syncs in turn until that changes nothing on the service any more.
    for (let round = 0, before = ''; round < MOST_ROUNDS; round++) {
      for (const { windows } of devices)
        await syncOnce(windows[0]!, clock).catch((error) =>
          faults.push({ kind: 'error', what: JSON.stringify(error) }),
        )
      const after = JSON.stringify(await service.memos(EMAIL))
      if (after === before) break
      before = after
    }
    await clock.advance(10_000)
    return [...faults, ...(await clock.until(findFaults(world, EMAIL)))]
  } finally {
    for (const device of devices) while (device.windows.length) device.closeWindow(0)
    await service.close()
  }
}

/** Its user sees that a step is done before they take the next one. */
async function playAlone(
  step: Step,
  device: Device,
  player: Player,
  clock: SimulatedClock,
): Promise<FoundFault[]> {
  const shown = () => clock.until(shownOn(device))
  // While memos come, no tag can be changed: its user tries again.
  while ('tag' in step && device.windows.at(-1)!.client.context.state.isPulling) await clock.advance(50)
  // Whoever looks for an earlier version takes longer than a sync that sends the last edit.
  if (step.do === 'old-version') await clock.advance(5000)
  if (isOffered(step, await shown())) await clock.until(player.start(step))
  const chosen = await shown()
  await clock.advance(step.pause)
  return changesOf(chosen, await shown())
}

async function turnEventLoop(times: number): Promise<void> {
  for (let turn = 0; turn < times; turn++) await new Promise((resolve) => setImmediate(resolve))
}

async function syncOnce({ client }: OpenWindow, clock: SimulatedClock): Promise<void> {
  while ((await clock.until(client.DBUtil.syncWithPromise())).code === 'SYNCING') await clock.advance(1000)
}

/** Does what the steps say, the way that the views do it. */
class Player {
  readonly errors: FoundFault[] = []
  private texts = 0

  constructor(
    private readonly world: World,
    private readonly clock: SimulatedClock,
  ) {}

  /** Starts a step and does not wait for it: the next one may come in the middle. */
  start(step: Step): Promise<void> {
    return this.play(step).catch((error: Error) => {
      // What a closed window was doing ends with it, and a full disk stores nothing.
      if (!/closed|QuotaExceeded/i.test(`${error.name} ${error.message}`))
        this.errors.push({ kind: 'error', what: `${step.do}: ${error.stack}` })
    })
  }

  private async play(step: Step): Promise<void> {
    if (step.do === 'sleep') return this.clock.jump(step.minutes * 60_000)
    const device = this.world.devices[step.on]!
    const window = device.windows.at(-1)!
    switch (step.do) {
      case 'sync':
        return void window.client.DBUtil.sync()
      case 'offline':
        return device.connect(false, step.isNoticed)
      case 'online':
        return device.connect(true)
      case 'fault':
        return void (device.faults[step.request] = step.how)
      case 'full-disk':
        device.isFull = true
        return void this.clock.setTimeout(() => (device.isFull = false), step.lasting)
      case 'reload':
        device.closeWindow(device.windows.length - 1)
        return void device.openWindow()
      case 'second-window':
        return void (device.windows.length > 1 ? device.closeWindow(0) : device.openWindow())
      case 'undo': {
        // Both at once: what is deleted from now on is not brought back.
        const memos = memosWith(window, window.client.DBUtil.deletedSlugs)
        const undoing = window.client.DBUtil.undoDeleteMemo()
        for (const memo of (await Promise.all([memos, undoing]))[0])
          this.world.diary.restored.add(numberOf(memo))
        return
      }
      case 'empty-bin': {
        const states = await window.client.context.database.history.toArray()
        const { DBUtil } = window.client
        const memos = await DBUtil.listRecycle()
        if (await mayBeDone(DBUtil.clearRecycle(memos))) memos.forEach((memo) => this.giveUp(memo, states))
        return
      }
      case 'rename-tag':
        return void (await window.client.DBUtil.renameTag(step.tag, step.to))
      case 'remove-tag':
      case 'delete-tag':
      case 'pin-tag':
      case 'unpin-tag':
      case 'tag-icon':
        return this.changeTag(window, step.do, step.tag)
      default:
        return this.changeMemo(window, step)
    }
  }

  /** A memo that is erased takes the states with it that the editor saved of it. */
  private giveUp(
    { slug, content, files = [] }: MemoRecord,
    states: readonly Pick<MemoRecord, 'slug' | 'content'>[] = [],
  ): void {
    const { givenUp, attachmentSizes } = this.world.diary
    const ownStates = states.filter((state) => state.slug === slug)
    for (const state of [{ content }, ...ownStates]) {
      const text = textOf(state.content)
      if (text) givenUp.add(text)
    }
    for (const { size, file } of files) attachmentSizes.delete(size ?? file?.size ?? 0)
  }

  private async changeTag(window: OpenWindow, act: TagAct, name: Tag): Promise<void> {
    const { DBUtil } = window.client
    if (act === 'remove-tag') return void (await DBUtil.deleteMemosOnlyTag(name))
    if (act === 'pin-tag') return void (await DBUtil.pinTag(name))
    if (act === 'unpin-tag') return void (await DBUtil.unpinTag(name))
    if (act === 'tag-icon') return void (await DBUtil.changeTagIcon(name, '🌱'))
    const before = new Set(DBUtil.deletedSlugs)
    for (const memo of (await DBUtil.getMemos({ tag: name })).memos) this.noteDeletion(memo)
    if (!(await DBUtil.deleteMemosOfTag(name, await DBUtil.getMemoIds({ tag: name })))) return
    const slugs = DBUtil.deletedSlugs.filter((slug) => !before.has(slug))
    for (const memo of await memosWith(window, slugs)) this.noteDeletion(memo).add(numberOf(memo))
  }

  /** Somebody deletes a memo who reads this text in it. Answers the numbers of all memos that were deleted. */
  private noteDeletion({ content }: MemoRecord): Set<number> {
    const { binned, deleted } = this.world.diary
    binned.add(textOf(content)!)
    return deleted
  }

  /** What the sheet with a memo's versions does. */
  private async restoreVersion({ client }: OpenWindow, memo: MemoRecord): Promise<void> {
    const { ApiClient, DBUtil } = client
    const path = `/memo/${memo.slug}/versions`
    const listed = await ApiClient.callMemoVersionsV2('GET', path, {}, { silent: true })
    const version = listed.kind === 'done' && (listed.data as ServiceMemoVersion[]).at(-1)
    if (!version) return
    this.giveUp(memo)
    const address = `${path}/${version.id}/restore`
    const restored = await ApiClient.callMemoVersionsV2('POST', address, {}, { silent: true })
    const isApplied =
      restored.kind === 'done' &&
      !((await DBUtil.applyRestoredMemo(memo.slug, restored.data)) instanceof Error)
    if (!isApplied) await DBUtil.refetchMemoAfterRestoreFail(memo.slug)
  }

  private async changeMemo(window: OpenWindow, step: Extract<Step, { memo: number }>): Promise<void> {
    const { client } = window
    const { DBUtil } = client
    const { diary } = this.world
    const name = `memo${step.memo}.`
    if (step.do === 'write' || step.do === 'import') {
      const text = this.nextText()
      diary.texts.set(text, null)
      const memo = { content: `<p>${name} ${text}${step.tag ? ` #${step.tag}` : ''}</p>` }
      const isStored =
        step.do === 'write'
          ? !((await DBUtil.addMemo(memo)) instanceof Error)
          : (await DBUtil.addMemosBatchForImport([{ ...memo, ...LONG_AGO }])).imported > 0
      if (isStored) diary.stored.add(text)
      return
    }
    const memo = await findByName(client, name)
    if (!memo) return
    switch (step.do) {
      case 'edit':
        return this.edit(client, memo, (content, text) => content.replace(TEXT, text), step.typing)
      case 'tag':
        return this.edit(client, memo, (content, text) =>
          content.replace(TEXT, text).replace('</p>', ` #${step.tag}</p>`),
        )
      case 'attach': {
        if (!isLive(memo)) return
        const size = 100 + diary.attachmentSizes.size
        const file = new Blob(['x'.repeat(size)], { type: 'image/png' })
        const stored = await DBUtil.editMemo({
          slug: memo.slug,
          memo_id: memo.id,
          content: memo.content,
          original: memo.content,
          files: [{ id: 0, name: 'x.png', type: 'image/png', file }],
        })
        if (stored instanceof Error) return
        diary.attachmentSizes.add(size)
        // The memo went while its editor was open, and may come back beside the copy.
        if (stored.id !== memo.id) diary.copied.add(textOf(memo.content)!)
        return
      }
      case 'sort-files':
        return void (await DBUtil.editMemo({
          slug: memo.slug,
          memo_id: memo.id,
          attachments: memo.files?.toReversed(),
          originalAttachments: memo.files,
        }))
      case 'delete':
        this.noteDeletion(memo)
        if (!isLive(memo) || !(await DBUtil.deleteMemo(memo, true))) return
        for (const deleted of await memosWith(window, [memo.slug])) this.noteDeletion(deleted)
        return void diary.deleted.add(step.memo)
      case 'restore':
        // Only the recycle bin offers it, and a memo that was erased here is no longer there.
        if (!(await DBUtil.getDeletedMemos()).memos.some(({ slug }) => slug === memo.slug)) return
        diary.restored.add(step.memo)
        return void (await DBUtil.restoreMemo(memo))
      case 'purge': {
        const states = await window.client.context.database.history.toArray()
        if (!isLive(memo) && (await mayBeDone(DBUtil.forceDeleteMemo(memo)))) this.giveUp(memo, states)
        return
      }
      case 'old-version':
        return isLive(memo) ? this.restoreVersion(window, memo) : undefined
      case 'pin':
        return void (await DBUtil.pinMemo(memo))
      case 'unpin':
        return void (await DBUtil.unpinMemo(memo))
      case 'redate':
        return void (await DBUtil.updateMemoCreatedAt(memo.slug, memo.created_at_long - 86_400))
    }
  }

  private async edit(
    { DBUtil, context }: OpenWindow['client'],
    memo: MemoRecord,
    change: (content: string, text: string) => string,
    typing = 0,
  ): Promise<void> {
    if (!isLive(memo)) return
    const begunAt = context.services.environment.clock.now()
    if (typing) await new Promise<void>((resolve) => void this.clock.setTimeout(resolve, typing))
    const text = this.nextText()
    const { texts, stored } = this.world.diary
    texts.set(text, textOf(memo.content))
    const answer = await DBUtil.editMemo({
      slug: memo.slug,
      memo_id: memo.id,
      content: change(memo.content, text),
      original: memo.content,
      begunAt,
    })
    if (!(answer instanceof Error)) stored.add(text)
  }

  private nextText = () => `text${this.texts++}.`
}

/** A window that closes does not say whether it was done. */
const mayBeDone = (erasing: Promise<boolean>): Promise<boolean> => erasing.catch(() => true)

const LONG_AGO = { created_at: '2020-02-02 02:02:02', created_at_long: 1_580_608_922 }

const TEXT = /text\d+\./

/** Every stored text has one such name, by which it is found again. */
export const textOf = (content: string): string | null => TEXT.exec(content)?.[0] ?? null

const holdingsOf = ({ content, files }: ServiceMemo): Holding[] => [
  ...(textOf(content) ? [textOf(content)!] : []),
  ...files.map(({ size }) => size),
]

/** The memo with this name; copies that a conflict left come last. */
async function findByName({ context }: OpenWindow['client'], name: string): Promise<MemoRecord | undefined> {
  const memos = await context.database.memos.filter(({ content }) => content.includes(name)).toArray()
  return memos.sort((a, b) => a.content.indexOf(name) - b.content.indexOf(name))[0]
}

/** The number in a memo's name; that of a copy which a conflict left is none. */
const numberOf = ({ content }: MemoRecord): number => Number(/^<p>memo(\d+)\./.exec(content)?.[1])

const memosWith = async ({ client }: OpenWindow, slugs: readonly string[]): Promise<MemoRecord[]> =>
  (await Promise.all(slugs.map((slug) => client.DBUtil.findMemo(null, slug)))).filter((memo) => !!memo)
