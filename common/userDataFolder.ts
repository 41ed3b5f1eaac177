import { accessSync, constants, existsSync, mkdirSync, readdirSync } from 'node:fs'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'

/** Where the programs of this user keep their data. For Node.js programs only. */
export const userDataFolder = (environment = process.env): string =>
  environment.KOVRA_DATA || defaultUserDataFolder()

export function defaultUserDataFolder(): string {
  const { APPDATA, XDG_DATA_HOME } = process.env
  if (process.platform === 'win32') return join(APPDATA ?? join(homedir(), 'AppData', 'Roaming'), 'kovra')
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support', 'kovra')
  return join(XDG_DATA_HOME || join(homedir(), '.local', 'share'), 'kovra')
}

const whatExists = (path: string): string =>
  existsSync(path) || dirname(path) === path ? path : whatExists(dirname(path))

/** What in the folder this user may not write, or null. A single start as root can leave such a file. */
export function lockedIn(folder: string): string | null {
  let path = folder
  try {
    // On a disk that can't be written, making the folder only fails as if the one around it were missing.
    accessSync(whatExists(folder), constants.W_OK)
    mkdirSync(folder, { recursive: true, mode: 0o700 })
    for (const name of ['.', ...readdirSync(folder)]) {
      path = join(folder, name)
      accessSync(path, constants.W_OK)
    }
    return null
  } catch (error) {
    // A full disk is told of by whoever needs the room.
    return ['EACCES', 'EPERM', 'EROFS'].includes((error as NodeJS.ErrnoException).code!) ? path : null
  }
}
