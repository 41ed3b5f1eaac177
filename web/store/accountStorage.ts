/**
 * Whom a key of local storage belongs to, and what becomes of it when the account leaves.
 *
 * - Every key belongs to the account, so that none that is forgotten survives into the next one.
 * - A key that begins with "device:" outlasts the account.
 * - A key that begins with "draft:" holds what the user has typed and not sent. Its feature removes it once it is
 *   empty.
 * - A key that begins with "unsent:" holds a small change that waits for the service. It is kept like a draft, but
 *   signing out doesn't ask about it.
 *
 * A user who signs out takes everything along. When the service ends the session, for a token that
 * expired on a long journey, say, nobody chose to lose anything: the drafts stay for their owner, as the
 * local database does. Should somebody else sign in first, they are put aside until the owner returns.
 */
import { withoutMarkup } from '@common/memos/markup'
import { wordsIn } from './drafts'
import { pageStorage, SESSION_GENERATION } from './pageStorage'

/** Keys of the device that are older than the prefix. */
const DEVICE_KEYS = new Set([
  'device_id',
  'passwordCode',
  'startUp',
  'writeMemeCount',
  'download_prompt_seen',
  'memoShareIndex',
  'memoShareIncludeStat',
  'memoShareIncludeLogo',
  'memoShareIncludeTag',
  'single_memo_insight_announce_seen',
  'insight_home_recent_tip_shown',
  'agent_chat_panel_open',
  'agent_chat_panel_docked',
  'agent_chat_panel_size',
  'agent_chat_panel_position',
  'agent_chat_panel_dock_width',
  'settingInfo',
  'kovra_api_env',
  'kovra_network_debug',
  'kovra_debug_console',
  SESSION_GENERATION,
])

const DRAFT = /^(tray_)?draft:/
const UNSENT = 'unsent:'
const DRAFTS_OWNER = 'drafts_owner'
const ASIDE = 'aside:'
const asidePrefix = (userId: string) => `${ASIDE}${userId}:`

export const isOfDevice = (key: string) =>
  DEVICE_KEYS.has(key) || key.startsWith('device:') || key.startsWith(ASIDE)
const isWork = (key: string) => DRAFT.test(key) || key.startsWith(UNSENT)
const isOfDrafts = (key: string) => isWork(key) || key === DRAFTS_OWNER

/** The keys of the texts that the user has begun and not sent. An editor leaves an empty paragraph behind. */
export const draftKeys = (): string[] =>
  pageStorage
    .keys()
    .filter((key) => DRAFT.test(key) && /\S/.test(withoutMarkup(wordsIn(pageStorage.get(key)))))

/** A full disk refuses them without a word, and takes no text that it has been given already. */
export function writeDraftsAgain(): void {
  for (const key of pageStorage.keys().filter(isWork)) {
    const text = pageStorage.get(key)
    pageStorage.set(key, `${text} `)
    pageStorage.set(key, text)
  }
}

export function removeAccountKeys({ keepDrafts }: { keepDrafts: boolean }): void {
  for (const key of pageStorage.keys())
    if (!isOfDevice(key) && !(keepDrafts && isOfDrafts(key))) pageStorage.remove(key)
}

/**
 * Another window has signed the user out, and removed all that was stored. This page may have written something once more
 * before it heard of that.
 */
export function removeLateKeys(): void {
  for (const key of pageStorage.written) if (!isOfDevice(key) && !isOfDrafts(key)) pageStorage.remove(key)
}

/** Gives the user who signed in their own drafts, and puts those of another aside. */
export function claimDrafts(userId: number | string): void {
  const user = String(userId)
  const owner = pageStorage.get(DRAFTS_OWNER)
  if (owner === user) return
  if (owner)
    for (const key of pageStorage.keys().filter(isWork)) pageStorage.move(key, asidePrefix(owner) + key)
  const aside = asidePrefix(user)
  for (const key of pageStorage.keys())
    if (key.startsWith(aside)) pageStorage.move(key, key.slice(aside.length))
  pageStorage.set(DRAFTS_OWNER, user)
}

/**
 * Forgets everything that is kept here but the users' own work. The count of sign-outs stays: a token answer
 * that is still on its way must find that its session has ended.
 */
export function removeCachedKeys(): void {
  const isKept = (key: string) => isOfDrafts(key) || key === SESSION_GENERATION || key.startsWith(ASIDE)
  for (const key of pageStorage.keys()) if (!isKept(key)) pageStorage.remove(key)
}
