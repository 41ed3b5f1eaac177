/**
 * Which keys of local storage belong to the account, and what becomes of them when it leaves.
 *
 * A user who signs out takes everything along. When the service ends the session, for a token that
 * expired on a long journey, say, nobody chose to lose anything: the drafts stay for their owner, as the
 * local database does. Should somebody else sign in first, they are put aside until the owner returns.
 */
import { pageStorage, SESSION_GENERATION } from './pageStorage'

/** Fixed keys. A feature removes keys of its own when it hears "account-leaving". */
const ACCOUNT_KEYS = [
  'theme',
  'me',
  'hotkeys',
  'sidebarShow',
  'tags',
  'downloadPrompt',
  'exportProgress',
  'exportTotal',
  'emoji_tag',
  'expandedTagValues',
  'expandedPinnedTagValues',
  'recent_tags',
  'review_active',
  'review_memo_slugs',
  'dailyReviewList',
  'is_get_list',
  'nowDay',
  'rest_number',
  'count',
  'oldReviewSlugs',
  'lock',
  'showBindWeixinTips',
  'memoHelpTip',
  'tagHelpTip',
  'dailyReviewHelpTip',
  'memoHelpDialog',
  'tagHelpDialog',
  'heatgridHelpDialog',
  'useSuggestions',
  'openDailyReview',
  'daily_review_list',
  'daily_review_progress',
  'enable_homepage_notification',
  'daily_review_reminder',
  'notification_id',
  'lastSyncDate',
  'hasRefresh',
  'keywordsList',
  'questionList',
  'advancedSearchQuery',
  'isClickUserMenu',
  'showZivoPopup',
  'showMemoListZivoApply',
  'tag_tree',
  'pinned_tag_tree',
  'kovra',
  'last_sync_memo',
  'redirect_path_after_login',
  'kovra_auth',
  'kovra_auth_exchange',
  'kovra_auth_refresh_lock',
  'kovra_auth_backoff',
  'kovra_register_request',
  'insight_home_has_ever_insight',
]
const ACCOUNT_PREFIXES = ['draft_id:', 'store:', 'biz_config_cache_', 'user_settings_cache_', 'oss_sign']

const DRAFT = /^(tray_)?draft:/
const DRAFTS_OWNER = 'drafts_owner'
const asidePrefix = (userId: string) => `aside:${userId}:`

const draftKeys = () => pageStorage.keys().filter((key) => DRAFT.test(key))

/** Whether the user has begun a text that is not a memo yet. An editor leaves an empty paragraph behind. */
export const hasDrafts = (): boolean =>
  draftKeys().some((key) => /\S/.test((pageStorage.get(key) ?? '').replace(/<[^>]*>/g, '')))

export function removeAccountKeys({ keepDrafts }: { keepDrafts: boolean }): void {
  const isOfAccount = (key: string) => ACCOUNT_PREFIXES.some((prefix) => key.startsWith(prefix))
  const drafts = keepDrafts ? [] : [...draftKeys(), DRAFTS_OWNER]
  for (const key of [...ACCOUNT_KEYS, ...pageStorage.keys().filter(isOfAccount), ...drafts])
    pageStorage.remove(key)
}

/** Gives the user who signed in their own drafts, and puts those of another aside. */
export function claimDrafts(userId: number | string): void {
  const user = String(userId)
  const owner = pageStorage.get(DRAFTS_OWNER)
  if (owner === user) return
  if (owner) for (const key of draftKeys()) pageStorage.move(key, asidePrefix(owner) + key)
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
  const isWork = (key: string) => DRAFT.test(key) || key === DRAFTS_OWNER || key.startsWith('aside:')
  for (const key of pageStorage.keys())
    if (!isWork(key) && key !== SESSION_GENERATION) pageStorage.remove(key)
}
