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

export async function crash(user: User): Promise<boolean> {
  await user.device.desktop?.crash()
  return !!user.device.desktop && user.seesMemos()
}
