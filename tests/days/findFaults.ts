/** What must hold at the end of a day: every word stands where its user finds it, and once. */
import type { Page } from 'playwright-core'
import type { ServiceMemo } from '@common/service/records'
import type { TestService } from '../support/service'
import type { Diary } from './diary'
import { openDrafts } from './openDrafts'
import { wordsIn } from './words'

export type FaultKind = 'misplaced' | 'lost' | 'out of reach' | 'doubled' | 'error'

export interface FoundFault {
  kind: FaultKind
  what: string
}

export async function findFaults(
  page: Page,
  service: TestService,
  email: string,
  diary: Diary,
): Promise<FoundFault[]> {
  const faults: FoundFault[] = []
  const memos = await service.memos(email)
  const live = memos.filter(({ deleted_at }) => !deleted_at).map(wordsOf)
  const wasDeleted = (words: string[]) => words.some((word) => diary.deleted.has(word))
  const inBin = memos
    .filter(({ deleted_at }) => deleted_at)
    .map(wordsOf)
    .filter(wasDeleted)
  const stored = new Set([...live, ...inBin].flat())

  const missing = new Set([...diary.typed].filter((word) => !stored.has(word) && !diary.erased.has(word)))
  if (missing.size) {
    const kept = await wordsInStorage(page)
    for (const text of await openDrafts(page)) for (const word of wordsIn(text)) missing.delete(word)
    for (const word of missing)
      faults.push(
        kept.includes(word)
          ? { kind: 'out of reach', what: `${word} is stored, and no control shows it` }
          : { kind: 'lost', what: word },
      )
  }

  for (const [index, words] of live.entries()) {
    const other = live.findIndex(
      (others, place) => place !== index && words.length > 0 && words.every((word) => others.includes(word)),
    )
    if (other >= 0 && !(other > index && live[other]!.length === words.length))
      faults.push({ kind: 'doubled', what: `"${words.join(' ')}" and "${live[other]!.join(' ')}"` })
  }
  return faults
}

const wordsOf = ({ content }: ServiceMemo) => wordsIn(content)

const wordsInStorage = async (page: Page): Promise<string[]> =>
  wordsIn(await page.evaluate(() => Object.values(localStorage).join(' ')))
