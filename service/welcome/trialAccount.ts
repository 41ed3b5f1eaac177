import { wallClock } from '@common/dates'
import type { Language } from '@common/texts/define'
import { getMemoUrl, SERVICE_DOMAIN } from '@common/pages/memoAddress'
import { createAccount } from '../accounts/accounts'
import type { Backend } from '../backend'
import { addFile, folderOf } from '../files/files'
import { storeObject } from '../files/objects'
import { insertMemo } from '../memos/memoStore'
import { randomCharacters } from '../random'
import { momentOf } from '../time'
import { WELCOME_MEMOS, type WelcomeMemo } from './memos'
import { drawHills } from './picture'

export interface TrialAccount {
  email: string
  password: string
}

const DAY_SECONDS = 24 * 60 * 60
/** Without signs that are taken for others, because somebody will type it. */
const PASSWORD_SIGNS = 'abcdefghjkmnpqrstuvwxyz23456789'

/** Makes an account with a few memos that show what the client can do, unless there is an account already. */
export async function createTrialAccount(backend: Backend, language: Language): Promise<TrialAccount | null> {
  if (backend.database.get('SELECT 1 FROM accounts')) return null
  const email = `hello@${SERVICE_DOMAIN}`
  const group = () => randomCharacters(backend, 4, PASSWORD_SIGNS)
  const password = `${group()}-${group()}-${group()}`
  const account = await createAccount(backend, { email, password, name: 'kovra', language })
  if (account === null) return null
  backend.database.write(() => writeMemos(backend, account, WELCOME_MEMOS[language === 'en' ? 'en' : 'zh']))
  return { email, password }
}

function writeMemos(backend: Backend, account: number, memos: readonly WelcomeMemo[]): void {
  const slugs: string[] = []
  for (const memo of memos) {
    const time = timeOf(backend, memo)
    const slug = insertMemo(backend, account, {
      content: memo.content((index) => getMemoUrl(slugs[index]!)),
      created_at: time,
      updated_at: time,
      pin: memo.isPinned ? 1 : 0,
      files: memo.hasPicture ? JSON.stringify([storePicture(backend, account)]) : '[]',
    })
    slugs.push(slug)
  }
}

function timeOf({ clock, now }: Backend, { daysAgo, at }: WelcomeMemo): number {
  const offset = -new Date(clock.now()).getTimezoneOffset()
  const moment = now() - daysAgo * DAY_SECONDS
  return at ? momentOf(`${wallClock(moment, offset).slice(0, 10)} ${at}:00`, offset)! : moment
}

function storePicture(backend: Backend, account: number): number {
  const picture = drawHills()
  const path = `${folderOf(account)}/hills.png`
  storeObject(backend, path, 'image/png', picture)
  return addFile(backend, account, 'hills.png', { path, type: 'image/png', size: picture.length })
}
