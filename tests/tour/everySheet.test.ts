import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { setUpTour, t, topSheet } from './tour'

const tour = setUpTour()

type Way = (page: Page) => Promise<unknown>

const named = (key: string) => ({ name: t(key), exact: true })

async function sidebar(page: Page) {
  const opener = page.getByRole('button', named('sidebar.show'))
  if (await opener.isVisible()) await opener.click()
  return page.getByRole('complementary', named('sidebar.label'))
}

const sidebarRow =
  (key: string): Way =>
  async (page) =>
    (await sidebar(page)).getByText(t(key), { exact: true }).click()

const userMenu =
  (entry: string): Way =>
  async (page) => {
    await (await sidebar(page)).locator('.user-menu-trigger').click()
    await page.getByRole('menuitem', { name: t(`components.sidebar.userMenu.${entry}`) }).click()
  }

const cardMenu =
  (...keys: string[]): Way =>
  async (page) => {
    const card = page.locator('.memo-card:has(.memo-more)').first()
    await card.hover()
    await card.locator('.memo-more').click()
    for (const key of keys) await page.getByRole('menuitem', named(key)).click()
  }

/** For sheets that lie several steps deep, or that no view opens: the page's own `openSheet`, found among its scripts. */
const asked =
  (type: string, props: () => object = () => ({})): Way =>
  (page) =>
    page.evaluate(`(async () => {
      const scripts = performance.getEntriesByType('resource').filter(({ name }) => /assets.*\\.js$/.test(name))
      const modules = await Promise.all(scripts.map(({ name }) => import(name)))
      const isOpenSheet = (value) => typeof value === 'function' && String(value).includes('No feature brings the sheet')
      modules.flatMap(Object.values).find(isOpenSheet)(...${JSON.stringify([type, props()])})
    })()`)

const inTurn =
  (...ways: Way[]): Way =>
  async (page) => {
    for (const way of ways) await way(page)
  }

const press =
  (key: string): Way =>
  (page) =>
    topSheet(page).getByRole('button', named(key)).first().click()

const SETTINGS_TABS =
  'account device preference shortcut review ai ai.settings connect data.import data.export experimental'

const SHEETS: Record<string, Way> = {
  ...Object.fromEntries(
    SETTINGS_TABS.split(' ').map((tab) => [
      `settings ${tab}`,
      asked('settings', () => ({ initialTab: tab })),
    ]),
  ),
  shortcuts: async (page) => {
    await page.evaluate('document.activeElement.blur()')
    await page.keyboard.press('?')
  },
  daily_review: sidebarRow('sidebar.daily_notify'),
  insight: sidebarRow('sidebar.insight'),
  random_walk: sidebarRow('sidebar.random_walk'),
  summary: userMenu('statistics'),
  cognitive_map: userMenu('cognitiveMap'),
  notifications: userMenu('notifications'),
  help_center: userMenu('help'),
  annotate: cardMenu('components.Memo.add_linked_memo'),
  history: cardMenu('components.Memo.more', 'components.Memo.history'),
  memo_share: cardMenu('components.Memo.grid.share'),
  memo_insight: cardMenu('memoDetail.insight'),
  memo_detail: cardMenu('memoDetail.tab.recommend'),
  share_related: inTurn(cardMenu('memoDetail.tab.recommend'), press('memoDetail.share')),
  memo_thread: asked('memo_thread', () => ({ memoId: tour.slugs[5] })),
  all_memos: asked('all_memos', () => ({ slugs: tour.slugs.slice(5, 8) })),
  insight_template_info: asked('insight_template_info', () => ({ isEdit: true })),
  insight_continue_intro: asked('insight_continue_intro'),
  ...Object.fromEntries(
    [
      'tag_sort',
      'pinned_memos',
      'memo_source_guide',
      'agent_weixin',
      'agent_weixin_intro',
      'insight_history',
      'insight_tag_filter',
      'notion_sync',
      'annual_report',
      'feedback',
      'myFeedback',
    ].map((type) => [type, asked(type)]),
  ),
}

async function openHome() {
  const page = await tour.open('/mine')
  await page.locator('.memo-card').first().waitFor()
  return page
}

test.for(Object.entries(SHEETS))('%s opens, is sound, and closes', async ([name, open]) => {
  const page = await openHome()
  await open(page)
  await topSheet(page).waitFor()
  await tour.inspect(page, name)
  await expect
    .poll(async () => (await page.keyboard.press('Escape'), page.getByRole('dialog').count()))
    .toBe(0)
})

// Sharing related memos waits for what the service finds.
test.for(Object.entries(SHEETS).filter(([name]) => name !== 'share_related'))(
  '%s comes to rest without the service',
  async ([name, open]) => {
    await tour.stopService()
    const page = await openHome()
    await open(page)
    await topSheet(page).or(page.locator('[data-name="Snackbar"]')).first().waitFor()
    await tour.inspect(page, `stopped ${name}`, { isAudited: false })
  },
)
