/** What must hold when everybody is online again and has synced. */
import { isLive, type MemoFile, type MemoRecord } from '@web/data'
import type { ServiceMemoVersion } from '@common/service/records'
import { textOf, type World } from './play'

export type FaultKind =
  | 'left in the queue'
  | 'shown differently'
  | 'doubled'
  | 'back'
  | 'only in the bin'
  | 'only a version'
  | 'lost'
  | 'changed by a sync'
  | 'error'

export interface FoundFault {
  kind: FaultKind
  what: string
}

export async function findFaults(world: World, email: string): Promise<FoundFault[]> {
  const { devices, service, diary, gone } = world
  const faults: FoundFault[] = []
  const report = (kind: FaultKind, what: string) => void faults.push({ kind, what })
  const stored = await service.memos(email)
  const here = await Promise.all(
    devices.map(({ windows }) => windows[0]!.client.context.database.memos.toArray()),
  )

  for (const [index, device] of devices.entries()) {
    const name = 'AB'[index]!
    const { database } = device.windows[0]!.client.context
    for (const table of [database.memo_actions, database.tag_actions, database.memo_content_histories])
      for (const row of await table.toArray())
        report('left in the queue', `${name}, ${table.name}: ${JSON.stringify(row)}`)
    const shown = new Map(here[index]!.filter(isLive).map((memo) => [memo.slug, view(memo)]))
    for (const memo of stored.filter(({ deleted_at }) => !deleted_at)) {
      const expected = view({ ...memo, created_at_long: Date.parse(`${memo.created_at}Z`) / 1000 })
      if (shown.get(memo.slug) !== expected)
        report('shown differently', `${name}: ${shown.get(memo.slug)}, the service: ${expected}`)
      shown.delete(memo.slug)
    }
    for (const extra of shown.values()) report('shown differently', `${name}: ${extra}, the service: none`)
  }

  const live = stored.filter(({ deleted_at }) => !deleted_at)
  for (const [index, { slug, content }] of live.entries()) {
    const text = textOf(content)!
    const first = live.findIndex((memo) => textOf(memo.content) === text)
    // Who attached something to a deleted memo has a copy of it, and others may bring the memo back.
    const isCopyOfRestored =
      [live[first]!.content, content].some((each) => each.includes('sync conflict')) &&
      diary.restored.has(Number(/memo(\d+)\./.exec(content)?.[1]))
    if (first < index && !diary.copied.has(text) && !isCopyOfRestored)
      report('doubled', `${text} in ${live[first]!.slug} and ${slug}`)
  }

  for (const memo of diary.deleted) {
    const name = `memo${memo}. `
    const isBack = live.some(({ content }) => content.startsWith(`<p>${name}`))
    if (isBack && !diary.restored.has(memo)) report('back', name)
  }

  const everywhere = [...stored, ...here.flat()]
  const standing = new Set(everywhere.map(({ content }) => textOf(content)))
  // Those that the editor keeps count as much: the sheet of a memo's versions shows them.
  for (const { windows } of devices)
    for (const { content } of await windows[0]!.client.context.database.history.toArray())
      standing.add(textOf(content))
  // A text that somebody had before them was stored, even if the window that wrote it never said so.
  const seen = new Set([...diary.texts.values(), ...diary.givenUp])
  const arrived = [...diary.texts].filter(
    ([text]) => diary.stored.has(text) || standing.has(text) || seen.has(text),
  )
  const replaced = new Set(arrived.map(([, before]) => before))
  const versions = await listVersions(world, email, stored)
  const isVersion = (text: string) => versions.some(({ old_value }) => textOf(old_value) === text)
  const isLiveText = (text: string) => live.some(({ content }) => textOf(content) === text)
  const isInBin = (text: string) =>
    everywhere.some(({ content }) => textOf(content) === text) && !isLiveText(text)
  for (const [text] of arrived) {
    // What was written to a memo that was deleted already has no place there.
    const isDeleted = diary.binned.has(text) || gone.binned.has(text)
    if (isInBin(text) && !isDeleted && !replaced.has(text) && !diary.givenUp.has(text))
      report('only in the bin', text)
    if (replaced.has(text) || standing.has(text) || diary.givenUp.has(text) || gone.erased.has(text)) continue
    // Whoever brings an earlier version back can't know what others have just written, and the service does not
    // ask: then, and only then, a version is the place for a text.
    if (!isVersion(text)) report('lost', text)
    else if (!gone.replaced.has(text)) report('only a version', text)
  }

  const sizes = new Set([
    ...everywhere.flatMap(({ files }) => files?.map(({ size, file }: MemoFile) => size ?? file?.size)),
    ...versions.flatMap(({ files }) =>
      files.map(({ size }) => size).filter((size) => gone.replaced.has(size)),
    ),
  ])
  for (const size of diary.attachmentSizes)
    if (!sizes.has(size) && !gone.erased.has(size)) report('lost', `the attachment of ${size} bytes`)
  return faults
}

/** What the memos once were. */
async function listVersions({ service }: World, email: string, memos: readonly { slug: string }[]) {
  const { access_token } = await service.signIn(email)
  const lists = memos.map(async ({ slug }) => {
    const path = `/api/v2/memo/${slug}/versions`
    const { data } = await service.call<ServiceMemoVersion[] | null>('GET', path, {}, access_token)
    return data ?? []
  })
  return (await Promise.all(lists)).flat()
}

const view = (memo: Pick<MemoRecord, 'slug' | 'content' | 'pin' | 'created_at_long' | 'files'>) =>
  JSON.stringify([
    memo.slug,
    memo.content,
    memo.pin,
    memo.created_at_long,
    memo.files?.map(({ size }) => size).sort(),
  ])
