import { homedir } from 'node:os'
import { join } from 'node:path'

/** Where the programs of this user keep their data. For Node.js programs only. */
export const userDataFolder = (environment = process.env): string =>
  environment.KOVRA_DATA || defaultUserDataFolder()

export function defaultUserDataFolder(): string {
  const { APPDATA, XDG_DATA_HOME } = process.env
  if (process.platform === 'win32') return join(APPDATA ?? join(homedir(), 'AppData', 'Roaming'), 'kovra')
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support', 'kovra')
  return join(XDG_DATA_HOME || join(homedir(), '.local', 'share'), 'kovra')
}
