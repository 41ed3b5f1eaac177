/** Other lists than that of all memos, and what is done with several memos of one. */
import { LOOK_MS, TYPING_MS, type User } from '../user'
import { wordsIn } from '../words'

const SEARCH_FIELD = '[role=searchbox]'

/** Begins to write what is searched for. */
async function openSearch(user: User): Promise<boolean> {
  await user.page.press('Control+k')
  const isReady = await user.waitFor(
    LOOK_MS,
    (field) => !!document.activeElement?.matches(field),
    SEARCH_FIELD,
  )
  if (!isReady) return false
  await user.page.press('Control+a')
  await user.page.type('roses')
  return true
}

/** Chooses from the menu of the whole list, and then from the menus behind that. */
async function chooseForList(user: User, ...names: string[]): Promise<boolean> {
  if (!(await user.press('.breadcrumb-here', { patience: LOOK_MS }))) return false
  for (const name of names)
    if (!(await pressStartingWith(user, '[role=menuitem], [role=menuitemradio]', name))) return false
  return true
}

/** An entry may go on with what is chosen at present. */
async function pressStartingWith(user: User, selector: string, text: string): Promise<boolean> {
  const whole = await user.waitFor(
    LOOK_MS,
    (selector, text) =>
      [...document.querySelectorAll<HTMLElement>(selector)]
        .map(({ innerText }) => innerText.trim())
        .find((name) => name.startsWith(text)),
    selector,
    text,
  )
  return !!whole && user.press(selector, { text: whole, patience: LOOK_MS })
}

/** Chooses the first two memos, and answers their texts. */
async function selectMemos(user: User): Promise<string[] | null> {
  if (!(await chooseForList(user, '多选笔记'))) return null
  const texts: string[] = []
  for (const place of [0, 1]) {
    const card = await user.find('.memo-card[data-slug]', { place, patience: LOOK_MS })
    if (!(await user.click(card))) return null
    texts.push(card!.text)
  }
  return texts
}

export const LIST_ACTS = {
  async search(user: User) {
    if (!(await openSearch(user))) return false
    await user.page.press('Enter')
    return user.seesMemos()
  },
  async 'ai-search'(user: User) {
    if (!(await openSearch(user))) return false
    await user.page.press('Tab', 'Enter')
    return user.seesMemos()
  },
  /** The newest one on which something was written. */
  'show-day': (user: User) =>
    user.press('.heat-week:last-child .heat-day[aria-disabled=false]', { patience: LOOK_MS }),
  async 'show-untagged'(user: User) {
    await user.press('.memo-types-toggle[aria-expanded=false]', { patience: 0 })
    return user.press('.memo-type button', { patience: LOOK_MS })
  },
  'sort-by-edit': (user: User) => chooseForList(user, '排序', '编辑时间，从新到旧'),
  'sort-by-age': (user: User) => chooseForList(user, '排序', '创建时间，从旧到新'),
  async 'tag-selection'(user: User) {
    const isChosen =
      (await selectMemos(user)) &&
      (await user.press('.bottom-bar button', { text: '添加标签', patience: LOOK_MS })) &&
      (await user.press('.add-tag-list [role=checkbox]', { patience: TYPING_MS })) &&
      (await user.press('button', { text: '添加', patience: LOOK_MS }))
    return !!isChosen && user.press('[role=alertdialog] button', { text: '添加' })
  },
  async 'delete-selection'(user: User) {
    const texts = await selectMemos(user)
    if (!texts || !(await user.press('.bottom-bar button', { text: '删除', patience: LOOK_MS }))) return false
    user.diary.delete(wordsIn(texts.join(' ')))
    return user.press('[role=alertdialog] button', { text: '删除' })
  },
}
