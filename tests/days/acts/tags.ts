/** What a user does with a tag of the sidebar. */
import { TAGS } from '../day'
import { LOOK_MS, TYPING_MS, type User } from '../user'

/** Opens the menu of a tag and chooses from it. The tag may go by its other name. */
async function choose(user: User, tag: string, ...names: string[]): Promise<string | null> {
  for (const name of [tag, `${tag}2`]) {
    const row = await user.find('.tag-label', { text: name, patience: LOOK_MS })
    if (!row) continue
    await user.page.point(row.x, row.y)
    // The button shows while the pointer is on the row.
    if (!(await user.press('.tag-row:hover .tag-more', { patience: LOOK_MS }))) return null
    for (const entry of names)
      if (!(await user.press('[role=menuitem]', { text: entry, patience: LOOK_MS }))) return null
    return name
  }
  return null
}

const TAG_ACTS = {
  'show-tag': (user: User, tag: string) => user.press('.tag-label', { text: tag }),
  async 'rename-tag'(user: User, tag: string) {
    const name = await choose(user, tag, '编辑名称/图标')
    const isWriting =
      name && (await user.waitFor(TYPING_MS, () => !!document.activeElement?.closest('.tag-editor')))
    if (!isWriting) return false
    await user.page.press('Control+a')
    await user.page.type(name === tag ? `${tag}2` : tag)
    await user.page.press('Enter')
    return !!(await user.waitFor(TYPING_MS, () => !document.querySelector('.tag-editor')))
  },
  async 'remove-tag'(user: User, tag: string) {
    return (
      !!(await choose(user, tag, '删除标签', '仅删除标签')) &&
      user.press('[role=alertdialog] button', { text: '确定移除' })
    )
  },
}

export type TagAct = keyof typeof TAG_ACTS

export const playWithTag = (user: User, act: TagAct, tag: number): Promise<boolean> =>
  TAG_ACTS[act](user, TAGS[tag]!)
