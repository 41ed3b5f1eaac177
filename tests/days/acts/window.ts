/** What a user does with the window, and with what lies behind it. */
import { LOOK_MS, TYPING_MS, type User } from '../user'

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
  undo: (user: User) => user.press('button', { text: '撤销', patience: LOOK_MS }),
}

export const MEANWHILE = {
  /** As the page does by itself from time to time. A click would take the focus. */
  async sync(user: User) {
    await user.page.run(() => document.querySelector<HTMLElement>('.sync-button')?.click())
    return true
  },
  /** The user stops writing until the sync is over. */
  rest: async (user: User) =>
    !!(await user.waitFor(TYPING_MS, () => !!document.querySelector('.sync-button:not(.is-syncing)'))),
}
