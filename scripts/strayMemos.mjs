// Earlier versions kept the memos of an editor's terminal in a folder of that editor, where it had come as a snap. No other
// start finds them there, and they go with the editor. So they are brought to where all starts look. Where somebody has
// memos there too, those stay: whoever starts kovra from the desktop's menu reads no message.
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'
import { takePlace } from '../common/place.mjs'

/** None where somebody has named a folder: that is the one they want. */
export function strayFolders() {
  if (process.env.KOVRA_DATA) return []
  const snaps = join(homedir(), 'snap')
  try {
    return readdirSync(snaps)
      .map((name) => join(snaps, name, 'current/.local/share/kovra'))
      .filter(hasUser)
  } catch {
    // Most people have no such editor.
    return []
  }
}

/** Whether somebody has ever signed in there, in a window or maybe in a browser. Else it holds nothing but samples. */
function hasUser(folder) {
  const read = (name) => {
    const file = join(folder, name)
    return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
  }
  try {
    return 'user' in read('config.json') || read('service/service.json').pageOrigins?.length > 0
  } catch {
    // A power cut can leave them empty.
    return true
  }
}

export async function bringMemosHome() {
  const home = join(process.env.XDG_DATA_HOME || join(homedir(), '.local/share'), 'kovra')
  for (const stray of strayFolders()) {
    if (hasUser(home)) {
      console.log(
        "kovra has other memos too, from an editor's terminal. To see them, quit kovra and run this line:\n\n" +
          `  KOVRA_DATA="${stray}" npm start\n\nTo have them everywhere from now on, move ${home} away instead.\n`,
      )
      continue
    }
    try {
      if (!(await isInUse(stray)) && !(await isInUse(home))) moveHome(stray, home)
    } catch {
      // On another disk for instance. They are opened there below.
    }
    if (!hasUser(home)) process.env.KOVRA_DATA = stray
  }
}

async function isInUse(folder) {
  for (const place of ['instance', 'service/owner'].map((name) => join(folder, name))) {
    if (!existsSync(place)) continue
    const held = await takePlace(place)
    if (!held) return true
    held.release()
  }
  return false
}

function moveHome(stray, home) {
  mkdirSync(dirname(home), { recursive: true })
  // It counts the starts that failed with the editor's libraries. After three, kovra takes the memos for damaged.
  rmSync(join(stray, 'boot-recovery.json'), { force: true })
  if (existsSync(home)) renameSync(home, `${home}-unused`)
  renameSync(stray, home)
}
