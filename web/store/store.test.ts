// @vitest-environment jsdom
import { defineStore } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import type { User } from '@common/service/answer'
import { usePageData, type DataLayer } from '@web/data'
import { createServices, usePageServices } from '@web/services'
import { ScriptedService, SimulatedBrowser, createTestPage } from '@web/services/testing'
import { createPageStore, useApiEnvStore, useAppStore, useNetworkDebugStore, useRootStore } from './index'
import { claimDrafts, draftKeys, removeLateKeys } from './accountStorage'
import { useMemoFloatStore } from './modules/memoFloat'
import { asTexts, createPageStorage, storedValue, usePageStorage } from './pageStorage'
import { pageAfterSignOut } from './root/signOut'

const keywords = storedValue('keywordsList', asTexts())
/** A module as a feature brings it. */
const useSearchStore = defineStore('search', {
  // Read when a page first uses the store, so each new page starts from what the disk holds at
  // that time.
  state: () => ({ keywordsList: keywords.read() }),
  actions: {
    addKeywordsList(keyword: string) {
      // The newest keyword comes first, and the very list that the state now holds is written.
      keywords.write((this.keywordsList = [keyword, ...this.keywordsList]))
    },
  },
})

let service: ScriptedService
let browser: SimulatedBrowser
/** The local storage that all windows share. */
let disk: Map<string, string>
const clearDB = vi.fn(async () => {})

/**
 * Stands for a second window as well as for a restart: a new window and a new store over the same
 * disk. A store function called afterwards answers for the page opened last, so a test that needs
 * the stores of an earlier page must take them before.
 */
function openPage(): void {
  const window = browser.openWindow()
  usePageServices(createServices(window, createTestPage()))
  usePageData({
    DBUtil: { clearDB, findMemo: async () => undefined, isOffline: true },
  } as unknown as DataLayer)
  createApp({}).use(createPageStore(window.storage))
}

/** From now on the service answers so. */
const answer = (path: string, data: unknown) =>
  void (service.endpoints[`/api/v1${path}`] = () => ({ code: 0, data }))

const ana = { id: 1, name: 'Ana', access_token: 'a', language: 'en' } as User

// Service and disk are new for each test, and the first page opens last because it reads them.
beforeEach(() => {
  service = new ScriptedService()
  browser = new SimulatedBrowser({ fetch: service.fetch })
  disk = browser.stored
  // A plain object in place of the real location, so that a sign-out loads no page and the test
  // can see which address it asked for.
  vi.stubGlobal('location', { href: 'kovra://./index.html#/mine', replace: vi.fn(), reload: vi.fn() })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  openPage()
})

test('a page starts whatever its local storage holds', () => {
  const keys = [
    'me',
    'hotkeys',
    'emojis',
    'emoji_tag',
    'keywordsList',
    'advancedSearchQuery',
    'lock',
    'theme',
  ]
  // The first is broken JSON. The others parse, but into a value that is wrong for at least some
  // of the keys, so parsing alone is not enough of a check.
  for (const damage of ['{', 'null', '5', '[null]', '"text"', '[]', '{}']) {
    for (const key of [...keys, 'store:app', 'kovra_api_env', 'user_settings_cache_1']) disk.set(key, damage)
    // The damage has to be on the disk before the page opens, since the stores take their first
    // state from there.
    openPage()
    const root = useRootStore()
    expect(root.hotkeys).toHaveLength(12)
    expect([root.theme, root.aiEnabled, root.is_new_user]).toEqual(['auto', true, false])
    expect([useAppStore().fontSize, useAppStore().hiddenSidebarNavItems]).toEqual([14, []])
    expect([useApiEnvStore().env, useSearchStore().keywordsList]).toEqual(['prod', []])
  }
})

test('what the user chooses in one window holds in the others, but never somebody else', async () => {
  useRootStore().setMe(ana)
  // Taken before the second page opens; after that the same calls would give the stores of the
  // second.
  const first = { root: useRootStore(), app: useAppStore() }
  openPage()
  const second = { root: useRootStore(), app: useAppStore() }
  second.root.setTheme('dark')
  second.root.setMe({ language: 'zh' })
  second.app.updateFontSize(20)
  const shown = () => [first.root.theme, first.root.me?.language, first.app.fontSize]
  // The other window hears of a change only a little later, hence the waiting.
  await vi.waitFor(() => expect(shown()).toEqual(['dark', 'zh', 20]))
  // From here the second window has another user. The theme changes after it, so once 'light' has
  // arrived the first window has had its chance to take over the id, and must still have 1.
  second.root.setMe({ id: 2 })
  second.root.setTheme('light')
  await vi.waitFor(() => expect(first.root.theme).toBe('light'))
  expect(first.root.me?.id).toBe(1)
})

test('preferences survive a restart, and gain what newer versions bring', () => {
  // Zero is a choice too and must not be taken for a missing value.
  useRootStore().setSidebarShow(0)
  useAppStore().updateFontSize(20)
  useNetworkDebugStore().updateEnabled(true)
  const kept = JSON.parse(disk.get('store:app')!)
  delete kept.ui.lineHeight
  // The kept state now looks like that of another version. The missing lineHeight comes back as
  // 1.8, the text 'on' is read as true, and the unknown key is dropped.
  disk.set('store:app', JSON.stringify({ ...kept, zenMode: 'on', fromAnOlderVersion: 1 }))

  openPage()
  const app = useAppStore()
  expect([useRootStore().sidebarShow, app.fontSize, app.lineHeight, app.zenMode]).toEqual([0, 20, 1.8, true])
  expect(app.$state).not.toHaveProperty('fromAnOlderVersion')
  expect(useNetworkDebugStore().enabled).toBe(true)
})

test('a user who signs out leaves nothing behind but what belongs to the device', async () => {
  const root = useRootStore()
  root.setMe(ana)
  // Switches AI off for Ana, so that aiEnabled being true after the sign-out shows that her
  // settings are gone and the default holds again.
  root.setUserSettings([{ type: 1014, value: '0' }])
  useSearchStore().addKeywordsList('secret')
  useAppStore().markAgentEntryExplained(1)
  useApiEnvStore().updateApiEnv('test')
  root.setPasswordCode('5')
  disk.set('device_id', 'd')
  disk.set('draft:new', '<p>begun</p>')
  let otherWindowsStay = false
  // Looks at the disk while the database is still being cleared. The entry 'me' must be there at
  // that moment, so logout may remove it only afterwards.
  clearDB.mockImplementationOnce(async () => {
    await Promise.resolve()
    otherWindowsStay = disk.has('me')
  })
  await root.logout()

  expect(clearDB).toHaveBeenCalledOnce()
  expect(otherWindowsStay).toBe(true)
  // Three of these were put there above. The test never sets kovra_auth_gen: the sign-out itself
  // leaves it. The draft is gone, because a plain logout does not keep work.
  expect([...disk.keys()].sort()).toEqual(['device_id', 'kovra_api_env', 'kovra_auth_gen', 'passwordCode'])
  expect([root.me, root.aiEnabled, useSearchStore().keywordsList]).toEqual([null, true, []])
  expect(location.replace).toHaveBeenCalledWith('kovra://./index.html')

  // Answers and timers that come before the next page has loaded.
  root.setMe({ access_token: 'late' })
  useAppStore().updateFontSize(20)
  useSearchStore().addKeywordsList('late')
  // Still the four keys from above: the late calls have added none.
  expect(disk.size).toBe(4)
  expect(root.me).toBeNull()
})

test('drafts of a session that the service ended wait for their owner', async () => {
  const root = useRootStore()
  root.setMe(ana)
  disk.set('draft:new', '<p>of Ana</p>')
  // The mock is shared by all tests and keeps its count, and the sign-out test has called it
  // already.
  clearDB.mockClear()
  await root.removeMe({ keepsWork: true })
  expect(clearDB).not.toHaveBeenCalled()
  expect(disk.has('me')).toBe(false)

  openPage()
  useRootStore().setMe({ ...ana, id: 2, name: 'Ben' })
  // Ana's draft has left the key that Ben is about to use, but it is not lost.
  expect(disk.has('draft:new')).toBe(false)
  disk.set('draft:new', '<p>of Ben</p>')
  // Now Ben's draft is put aside as well, under the same name as Ana's. Each must come back to its
  // own user.
  await useRootStore().removeMe({ keepsWork: true })

  openPage()
  useRootStore().setMe(ana)
  expect(disk.get('draft:new')).toBe('<p>of Ana</p>')
})

test('a change of the basket that is not sent yet outlasts the session and the cache, for its owner alone', async () => {
  useRootStore().setMe(ana)
  await useMemoFloatStore().addMemoToFloat('kept')
  // The basket's change is pending, yet it is not listed among the drafts.
  expect(draftKeys()).toEqual([])
  await useRootStore().clearCache()

  openPage()
  useRootStore().setMe({ ...ana, id: 2 })
  // Ben sees an empty basket, and his session ends before Ana returns, so her change has to
  // outlast both.
  expect(useMemoFloatStore().slugs).toEqual([])
  await useRootStore().removeMe({ keepsWork: true })

  openPage()
  useRootStore().setMe(ana)
  expect(useMemoFloatStore()).toMatchObject({ slugs: ['kept'], pendingUpdate: { added: ['kept'] } })
})

test('a draft that is put aside survives a storage with no room for a second one', () => {
  const { storage } = browser.openWindow()
  const text = '<p>long</p>'.repeat(100)
  disk.set('draft:new', text).set('drafts_owner', '1')
  const sizeOf = (entries: Iterable<[string, string]>) => [...entries].join('').length
  // Leaves 20 characters free, while the draft has 100 times 11, so 1100. A copy written while the
  // original is still there throws.
  const room = sizeOf(disk) + 20
  const setItem = (key: string, value: string) => {
    if (sizeOf(new Map(disk).set(key, value)) > room) throw new Error('The storage is full')
    storage.setItem(key, value)
  }
  usePageStorage(createPageStorage({ ...storage, setItem }))
  // The drafts belong to user 1, so a claim by user 2 puts them aside, and the claim by user 1
  // brings them back.
  claimDrafts(2)
  expect(disk.has('draft:new')).toBe(false)
  claimDrafts(1)
  expect(disk.get('draft:new')).toBe(text)
})

test.each([
  ['kovra://./index.html#/mine?tag=annual-report', 'kovra://./index.html'],
  ['kovra://./index.html/#/tray', 'kovra://./index.html/#/tray'],
  ['kovra://./index.html/#/pin_window/abc', 'kovra://./index.html/#/pin_window/abc'],
  ['http://x/?env=test#/tray?env=test', 'http://x/#/tray'],
  ['kovra://./index.html#/2025-annual-report', null],
])('after a sign-out at %s the page to load is %s', (address, next) => {
  // The words annual-report count in the path, where the answer is null, but not in a tag. Tray
  // and pin_window keep their route, and env goes from both queries.
  expect(pageAfterSignOut(address)).toBe(next)
})

test('settings known to this device hold until the service answers', async () => {
  useRootStore().setMe(ana)
  useRootStore().setUserSettings([{ type: 1014, value: 0 }])
  openPage()
  const root = useRootStore()
  expect(root.aiEnabled).toBe(false)
  // No answer is scripted for this path yet, so the value from the disk has to stay.
  await root.loadUserSettings()
  expect(root.aiEnabled).toBe(false)
  // Type and value come as text here, and were numbers above; both forms must be understood.
  answer('/user_setting/mine', [{ type: '1014', value: '1' }])
  await root.loadUserSettings()
  expect(root.aiEnabled).toBe(true)
})

test('a window writes nothing more once another one has signed the user out', () => {
  useAppStore().updateZenMode(true)
  expect(disk.has('store:app')).toBe(true)
  disk.delete('store:app')
  // Differs from what the disk held when this window opened, and that alone must stop its next
  // write.
  disk.set('kovra_auth_gen', '1')
  useAppStore().updateZenMode(false)
  expect(disk.has('store:app')).toBe(false)
})

test('what a window wrote before it heard of the sign-out goes too, but not what others write since', () => {
  useAppStore().updateZenMode(true)
  useApiEnvStore().updateApiEnv('test')
  disk.set('redirect_path_after_login', '/mine')
  // Removes store:app, which this window wrote. The API environment stays although this window
  // wrote it too, and the redirect path was written by somebody else.
  removeLateKeys()
  expect([...disk.keys()].sort()).toEqual(['kovra_api_env', 'redirect_path_after_login'])
})

test('no late answer undoes a newer choice', async () => {
  const root = useRootStore()
  root.setMe(ana)
  /** Each request gets its answer when the test says so. */
  const waiting: { path: string; parameters: Record<string, unknown>; answer: (data: unknown) => void }[] = []
  for (const path of ['/user/me', '/user/update_profile', '/user_setting/mine', '/user_setting/'])
    service.endpoints[`/api/v1${path}`] = ({ parameters }) =>
      new Promise((resolve) =>
        waiting.push({ path, parameters, answer: (data) => resolve({ code: 0, data }) }),
      )
  // Takes the oldest open request and insists on its path, so the test also fixes the order in
  // which requests arrive.
  const next = async (path: string) => {
    await vi.waitFor(() => expect(waiting[0]?.path).toBe(path))
    return waiting.shift()!
  }

  const reading = root.getUser()
  const read = await next('/user/me')
  // Both changes begin while the reading is still open, so its answer will be older than they are.
  const changes = [root.updateProfile({ language: 'zh' }), root.updateProfile({ language: 'zh-TW' })]
  const renaming = root.updateProfile({ name: 'Bo' })
  const first = await next('/user/update_profile')
  expect(first.parameters).toMatchObject({ language: 'zh' })
  // A request carries the change of its own call, not the name that is being changed as well.
  expect(first.parameters).not.toHaveProperty('name')
  read.answer({ ...ana, language: 'en', memo_count: 7 })
  await reading
  first.answer({ ...ana, language: 'zh' })
  await changes[0]
  // The answer 'zh' is not shown, because the newer 'zh-TW' is still under way. The memo_count
  // from the reading is kept, though the later answer lacks it.
  expect(root.me).toMatchObject({ language: 'en', memo_count: 7 })
  ;(await next('/user/update_profile')).answer({ ...ana, language: 'zh-TW' })
  await changes[1]
  expect(root.me).toMatchObject({ language: 'zh-TW' })
  ;(await next('/user/update_profile')).answer({ ...ana, language: 'en', name: 'Bo' })
  await renaming
  // This answer still says 'en', but the call was about the name, so only the name is taken from
  // it.
  expect(root.me).toMatchObject({ language: 'zh-TW', name: 'Bo' })

  const loading = root.loadUserSettings()
  const loaded = await next('/user_setting/mine')
  const saving = root.saveUserSetting(1003, true)
  ;(await next('/user_setting/')).answer({ type: 1003, value: 1 })
  await saving
  loaded.answer([
    { type: 1003, value: 0 },
    { type: 1006, value: 1 },
  ])
  await loading
  // The list was asked for before 1003 was saved, so its 0 is outdated and the saved value wins.
  // Nobody touched 1006, so its 1 is taken from the same answer.
  expect([1003, 1006].map(root.isUserSettingOn)).toEqual([true, true])
})
