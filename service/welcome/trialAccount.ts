/*
 * Fills a service that has no account yet with one to try, and returns what is needed to log in.
 * The account comes first, since its number and time zone are needed for the memos. These are
 * stored one after the other, so that each can link to those before it, and at last the account is
 * dated back to the oldest.
 */
import { DAY_SECONDS } from '@common/durations'
import type { Language } from '@common/texts/define'
import { getMemoUrl, SERVICE_DOMAIN } from '@common/pages/memoAddress'
import { createAccount } from '../accounts/accounts'
import { timeZoneOf } from '../accounts/timeZone'
import type { Backend } from '../backend'
import { addFile, folderOf } from '../files/files'
import { storeObject } from '../files/objects'
import { insertMemo } from '../memos/memoStore'
import { randomCharacters } from '../random'
import { zoneClock, type ZoneClock } from '../time'
import { WELCOME_MEMOS, type WelcomeMemo } from './memos'
import { drawHills } from './picture'

export interface TrialAccount {
  email: string
  password: string
}

/** Without signs that are taken for others, because somebody will type it. */
const PASSWORD_SIGNS = 'abcdefghjkmnpqrstuvwxyz23456789'

/** Makes an account with sixty memos that show what the client can do, unless there is an account already. */
export async function createTrialAccount(backend: Backend, language: Language): Promise<TrialAccount | null> {
  // An account of anybody counts, so a second start leaves the data alone and gives no password.
  if (backend.database.get('SELECT 1 FROM accounts')) return null
  const email = `hello@${SERVICE_DOMAIN}`
  const group = () => randomCharacters(backend, 4, PASSWORD_SIGNS)
  // Twelve signs out of 31, in three groups: 14 characters with the dashes.
  const password = `${group()}-${group()}-${group()}`
  const account = await createAccount(backend, { email, password, name: 'kovra', language })
  if (account === null) return null
  backend.database.write(() => writeMemos(backend, account, WELCOME_MEMOS[language]))
  return { email, password }
}

function writeMemos(backend: Backend, account: number, memos: readonly WelcomeMemo[]): void {
  const slugs: string[] = []
  const clock = zoneClock(timeZoneOf(backend, account))
  for (const memo of memos) {
    const time = timeOf(backend.now(), clock, memo)
    // The content is made just now because it needs the slugs of earlier memos. An index that
    // isn't below the memo's own finds none.
    const slug = insertMemo(backend, account, {
      content: memo.content((index) => getMemoUrl(slugs[index]!)),
      created_at: time,
      updated_at: time,
      pin: memo.isPinned ? 1 : 0,
      files: memo.hasPicture ? JSON.stringify([storePicture(backend, account)]) : '[]',
    })
    // Added for every memo, linked or not, so that the position in this list equals the index in
    // the memos.
    slugs.push(slug)
  }
  // The account is as old as its first memo.
  backend.database.run(
    'UPDATE accounts SET created_at = (SELECT min(created_at) FROM memos WHERE account = ?1) WHERE id = ?1',
    account,
  )
}

/** Never later than now, whatever this machine's clock says. */
function timeOf(now: number, clock: ZoneClock, { day, at }: WelcomeMemo): number {
  // Days ago are counted back from now and read in the account's zone: at 08:00 on 10 June, day 1
  // at 18:05 is 18:05 on 9 June.
  const date = typeof day === 'string' ? day : clock.textOf(now - day * DAY_SECONDS).slice(0, 10)
  // Without a time of day the result is now, whatever the day says.
  return at ? Math.min(clock.momentOf(`${date} ${at}`)!, now) : now
}

function storePicture(backend: Backend, account: number): number {
  const picture = drawHills()
  const path = `${folderOf(account)}/hills.png`
  // The path is the same for each call, so one account has one such object.
  storeObject(backend, path, 'image/png', picture)
  return addFile(backend, account, 'hills.png', { path, type: 'image/png', size: picture.length })
}
