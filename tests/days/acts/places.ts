/** Where a user goes. */
import { EDITORS, LOOK_MS, PATIENCE_MS, TYPING_MS, type User } from '../user'

/** Whoever opens something looks at it before they go on. */
async function openSheet(user: User, name: string, content: string): Promise<boolean> {
  const isChosen = await user.press('.sidebar-row-label', { text: name })
  return (
    isChosen &&
    !!(await user.waitFor(TYPING_MS, (content) => document.querySelector(content) !== null, content))
  )
}

export const PLACES = {
  home: (user: User) => user.press('.sidebar-row-label', { text: '全部笔记' }),
  bin: (user: User) => user.press('.sidebar-row-label', { text: '回收站' }),
  review: (user: User) => openSheet(user, '每日回顾', '[role=dialog]'),
  walk: (user: User) => openSheet(user, '随机漫步', '.rw-node'),
  async 'review-page'(user: User) {
    await user.page.run(() => void (location.hash = '#/mine?source=notify'))
    return !!(await user.waitFor(PATIENCE_MS, () => !!document.querySelector('.stage')))
  },
  async statistics(user: User) {
    await user.page.run(() => void (location.hash = '#/mine?source=stat'))
    return true
  },
  'next-card': (user: User) => user.press('[aria-label="下一条"]:not(:disabled)'),
  /** On the page of the review, where a card is too small for a long memo. */
  'full-screen': async (user: User) =>
    (await user.press('[aria-label="全屏编辑"]:not(:disabled)', { patience: LOOK_MS })) &&
    user.goOnWriting(true),
  async agent(user: User) {
    await openAgent(user)
    return user.beginWriting(await user.find('.agent-composer-input'))
  },
  /** Within the pages: in front of the first one there is nothing of ours. */
  back: (user: User) =>
    user.page.run(() => {
      const { navigation } = window as unknown as { navigation?: { currentEntry: { index: number } } }
      const isPossible = navigation ? navigation.currentEntry.index > 0 : !!history.state?.back
      if (isPossible) history.back()
      return isPossible
    }),
  async forward(user: User) {
    await user.page.run(() => history.forward())
    return true
  },
  async scroll(user: User) {
    // Where the list is, whatever lies over it.
    await user.page.point(790, 500)
    await user.page.turnWheel(600)
    return true
  },
}

const ENTRY = '[data-testid=agent-chat-panel-toggle]'

export async function openAgent(user: User): Promise<void> {
  if (await user.isThere(ENTRY)) await user.press(ENTRY, { patience: PATIENCE_MS })
  // The conversation comes from the service.
  await user.waitFor(
    TYPING_MS,
    (editors) => {
      const chat = document.querySelector('.agent-chat')
      return !!chat?.querySelector(editors) && !chat.querySelector('.gate')
    },
    EDITORS,
  )
}
