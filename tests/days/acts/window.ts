/** What a user does with the window, and with what lies behind it. */
import { LOOK_MS, PATIENCE_MS, TYPING_MS, type User } from '../user'

export const PASSWORD = 'Tea4roses'

export const WINDOW_ACTS = {
  async escape(user: User) {
    await user.page.press('Escape')
    return true
  },
  async reload(user: User) {
    await user.page.reload()
    return user.seesMemos()
  },
  async 'change-tab'(user: User) {
    await user.device.changePage()
    return user.seesMemos()
  },
  async lock(user: User) {
    await user.page.press('Control+Shift+l')
    const isLocked = await user.waitFor(PATIENCE_MS, () => !!document.activeElement?.closest('.lock-screen'))
    if (!isLocked) return false
    await user.page.type(PASSWORD)
    await user.page.press('Enter')
    return user.seesMemos()
  },
  undo: (user: User) => user.press('button', { text: '撤销', patience: LOOK_MS }),
}

export const MEANWHILE = {
  async narrow(user: User) {
    await user.device.resize(480, 720)
    return true
  },
  async widen(user: User) {
    await user.device.resize(1280, 720)
    return true
  },
  /** As the page does by itself from time to time. A click would take the focus. */
  async sync(user: User) {
    await user.page.run(() => document.querySelector<HTMLElement>('.sync-button')?.click())
    return true
  },
  /** The user stops writing until the sync is over. */
  rest: async (user: User) =>
    !!(await user.waitFor(TYPING_MS, () => !!document.querySelector('.sync-button:not(.is-syncing)'))),
}
