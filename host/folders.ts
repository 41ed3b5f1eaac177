import { homedir } from 'node:os'
import { join } from 'node:path'

/** What lies in the user's data folder, beside "config.json" and the files of the recovery. */
export const folderNames = {
  /** Databases and storage of the pages: every memo that is not synced yet lives here. */
  pageStorage: 'pages',
  pageCache: 'pages-cache',
  /** Pictures of attachments, kept for showing them without the network. */
  images: 'temp',
  log: 'log',
  backups: 'recovery-backups',
} as const

/** Where the client of this user keeps its data. */
export function defaultUserDataFolder(): string {
  const { APPDATA, XDG_DATA_HOME } = process.env
  if (process.platform === 'win32') return join(APPDATA ?? join(homedir(), 'AppData', 'Roaming'), 'kovra')
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support', 'kovra')
  return join(XDG_DATA_HOME || join(homedir(), '.local', 'share'), 'kovra')
}
