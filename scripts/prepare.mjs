// Brings a fresh clone to the point where everything else can run. It is plain
// JavaScript that uses Node.js alone, because it runs before node_modules exists.
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const projectFolder = dirname(dirname(fileURLToPath(import.meta.url)))

const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(
    `kovra needs Node.js 20.19 or newer. This is ${process.version}: https://nodejs.org has newer ones.`,
  )
  process.exit(1)
}

/** What the client's windows need, by the Debian package that brings it and a file that proves it is there. */
const DESKTOP_PACKAGES = {
  gjs: '/usr/bin/gjs',
  'gir1.2-webkit2-4.1': 'girepository:WebKit2-4.1',
  'gir1.2-ayatanaappindicator3-0.1': 'girepository:AyatanaAppIndicator3-0.1',
  'gir1.2-dbusmenu-glib-0.4': 'girepository:Dbusmenu-0.4',
  'gir1.2-keybinder-3.0': 'girepository:Keybinder-3.0',
  'gir1.2-notify-0.7': 'girepository:Notify-0.7',
  'libgl1-mesa-dri': 'library:dri/swrast_dri.so',
  'gstreamer1.0-plugins-bad': 'library:gstreamer-1.0/libgstopenh264.so',
  'gstreamer1.0-libav': 'library:gstreamer-1.0/libgstlibav.so',
  'hunspell-en-us': '/usr/share/hunspell/en_US.dic',
  'xdg-utils': '/usr/bin/xdg-open',
  'desktop-file-utils': '/usr/bin/update-desktop-database',
  'fonts-noto-cjk': '/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc',
  'fonts-noto-color-emoji': '/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf',
}

/** What the tests need besides. */
const TEST_PACKAGES = {
  chromium: '/usr/bin/chromium',
  'chromium-headless-shell': '/usr/bin/chromium-headless-shell',
  xvfb: '/usr/bin/Xvfb',
  openbox: '/usr/bin/openbox',
  'dbus-daemon': '/usr/bin/dbus-daemon',
  xdotool: '/usr/bin/xdotool',
  xclip: '/usr/bin/xclip',
  'x11-utils': '/usr/bin/xprop',
  wmctrl: '/usr/bin/wmctrl',
  'webkit2gtk-driver': '/usr/bin/WebKitWebDriver',
  'poppler-utils': '/usr/bin/pdftotext',
  zip: '/usr/bin/zip',
  imagemagick: '/usr/bin/convert',
}

const LIBRARY_FOLDERS = ['x86_64-linux-gnu', 'aarch64-linux-gnu', '.'].map((name) => join('/usr/lib', name))

function isPresent(proof) {
  const [kind, name] = proof.split(':')
  if (name === undefined) return existsSync(proof)
  const file = kind === 'girepository' ? `girepository-1.0/${name}.typelib` : name
  return LIBRARY_FOLDERS.some((folder) => existsSync(join(folder, file)))
}

const missingOf = (packages) => Object.keys(packages).filter((name) => !isPresent(packages[name]))

/** Whether exactly the packages of package-lock.json are there. npm notes down what it has installed. */
function hasNodePackages() {
  const packagesOf = (file) => JSON.parse(readFileSync(join(projectFolder, file), 'utf8')).packages
  if (!existsSync(join(projectFolder, 'node_modules/.package-lock.json'))) return false
  const installed = packagesOf('node_modules/.package-lock.json')
  return Object.entries(packagesOf('package-lock.json')).every(([name, { version, optional }]) => {
    // The project itself has no name here; optional packages may be for other systems.
    if (name === '' || (optional && !installed[name])) return true
    return installed[name]?.version === version
  })
}

export function installNodePackages() {
  if (hasNodePackages()) return
  console.log('Installing packages …')
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm'
  execFileSync(npm, ['ci', '--no-fund', '--no-audit', '--loglevel=error'], {
    cwd: projectFolder,
    stdio: 'inherit',
  })
}

/**
 * Installs missing system packages where that is allowed, else prints the line that does it.
 * Answers whether everything is there.
 */
export function installSystemPackages({ forTests = false } = {}) {
  if (process.platform !== 'linux') return false
  const missing = [...missingOf(DESKTOP_PACKAGES), ...(forTests ? missingOf(TEST_PACKAGES) : [])]
  if (missing.length === 0) return true
  const mayInstall = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')
  if (!mayInstall) {
    console.log(
      `Some system packages are missing. This line installs them:\n\n  sudo apt-get install ${missing.join(' ')}\n`,
    )
    return false
  }
  console.log(`Installing system packages: ${missing.join(' ')} …`)
  /** @type {import('node:child_process').SpawnSyncOptions} */
  const quiet = {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  }
  spawnSync('apt-get', ['update', '-q'], quiet)
  const installed = spawnSync(
    'apt-get',
    ['install', '-y', '-q', '--no-install-recommends', ...missing],
    quiet,
  )
  return installed.status === 0
}
