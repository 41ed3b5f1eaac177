/** What only the client's own windows know. In a browser it can't be done. */
import type { User } from '../user'

export const DESKTOP_ACTS = {
  async 'move-window'({ device: { desktop } }: User) {
    await desktop?.moveWindow()
    return !!desktop
  },
  /** At the end of a text it moves nothing. */
  async 'press-with-alt'({ device: { desktop } }: User) {
    await desktop?.pressWithAlt('ArrowDown')
    return !!desktop
  },
}

export async function writeQuickNote({ device: { desktop }, diary }: User, word: string): Promise<boolean> {
  if (!desktop) return false
  diary.typed.add(word)
  await desktop.writeQuickNote(word)
  return true
}

/** An editor keeps what was typed a tenth of a second later. A crash may take what is younger. */
const KEPT_AFTER_MS = 500

export async function crash(user: User): Promise<boolean> {
  const { desktop } = user.device
  if (!desktop) return false
  await new Promise((resolve) => setTimeout(resolve, KEPT_AFTER_MS))
  await desktop.crash()
  return user.seesMemos()
}
