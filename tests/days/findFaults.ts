/** What must hold at the end of a day: every word stands where its user finds it, and once. */
import { textOf } from '@common/memos/markup'
import type { ServiceMemo } from '@common/service/records'
import { expectFields } from './acts/fields'
import { until } from '../support/processes'
import type { TestService } from '../support/service'
import type { Diary } from './diary'
import { openDrafts, show } from './openDrafts'
import { PATIENCE_MS, picturesInEditors, type User } from './user'
import { LEAST_PICTURE_BYTES, picturesIn, strangeIn, wordsIn } from './words'

export type FaultKind =
  'misplaced' | 'lost' | 'out of reach' | 'doubled' | 'altered' | 'stale' | 'error' | 'stuck'

export interface FoundFault {
  kind: FaultKind
  what: string
}

export async function findFaults(
  user: User,
  service: TestService,
  email: string,
  diary: Diary,
): Promise<FoundFault[]> {
  const faults: FoundFault[] = []
  const memos = await service.memos(email)
  const live = memos.filter(({ deleted_at }) => !deleted_at).map(wordsOf)
  const stored = storedWords(memos, diary)
  const texts = memos.map(({ content }) => textOf(content))
  const missing = new Set([...diary.typed].filter((word) => !stored.has(word) && !diary.erased.has(word)))
  if (missing.size) {
    const kept = await keysOfWords(user)
    const unfinished = await openDrafts(user)
    for (const word of wordsIn(unfinished.join(' '))) missing.delete(word)
    texts.push(...unfinished)
    // A memo that was deleted before it was sent lies in the bin of this device alone.
    await show(user, 'bin')
    const inOwnBin = await user.texts('.memo-card')
    for (const word of wordsIn(inOwnBin.join(' '))) if (diary.deleted.has(word)) missing.delete(word)
    await findLate(user, service, email, diary, missing)
    for (const word of missing) {
      const [key] = kept.find(([, text]) => text.includes(word)) ?? []
      faults.push(
        key === undefined
          ? { kind: 'lost', what: word }
          : { kind: 'out of reach', what: `${word} stands in "${key}", and no control shows it` },
      )
    }
  }

  await expectFields(user)
  for (const text of texts)
    if (strangeIn(text))
      faults.push({ kind: 'altered', what: `Nobody typed "${strangeIn(text)}" in "${text}"` })

  for (const [index, words] of live.entries()) {
    if (words.every((word) => diary.restored.has(word))) continue
    const other = live.findIndex(
      (others, place) => place !== index && words.length > 0 && words.every((word) => others.includes(word)),
    )
    if (other >= 0 && !(other > index && live[other]!.length === words.length))
      faults.push({ kind: 'doubled', what: `"${words.join(' ')}" and "${live[other]!.join(' ')}"` })
  }
  return faults
}

/** All that live memos hold, and those that the user deleted. */
function storedWords(memos: readonly ServiceMemo[], diary: Diary): Set<string> {
  const isKept = (words: string[], { deleted_at }: ServiceMemo) =>
    !deleted_at || words.some((word) => diary.deleted.has(word))
  return new Set(
    memos.flatMap((memo) => {
      const words = [...wordsOf(memo), ...picturesIn(memo.files)]
      return isKept(words, memo) ? words : []
    }),
  )
}

/**
 * What comes a moment later. Pictures of unfinished edits have just been sent with their texts, and those of a new memo show
 * beside it. An edit that was open becomes a memo of its own where its memo is gone.
 */
async function findLate(
  user: User,
  service: TestService,
  email: string,
  diary: Diary,
  missing: Set<string>,
): Promise<void> {
  if (!missing.size) return
  await show(user, 'home')
  const look = async () => {
    const shown = picturesIn(await user.page.run(picturesInEditors, LEAST_PICTURE_BYTES))
    for (const word of [...shown, ...storedWords(await service.memos(email), diary)]) missing.delete(word)
    return !missing.size
  }
  await until('what is missing', look, PATIENCE_MS).catch(() => {})
}

/** A link to another memo counts as a word: with it, a memo is no mere copy. */
const wordsOf = ({ content }: ServiceMemo) => [...wordsIn(content), ...(content.match(/memo_id=\w+/g) ?? [])]

/** Where the page keeps each word, also those that it shows nowhere. */
const keysOfWords = ({ page }: User): Promise<[key: string, text: string][]> =>
  page.run(() => Object.entries(localStorage))
