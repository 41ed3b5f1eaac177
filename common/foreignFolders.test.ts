/*
 * Builds the environment of a terminal inside a packaged editor, cleans it, and expects exactly
 * what the user had before. `own` is that former state, and `set` is what the editor adds.
 */
import { expect, test } from 'vitest'
import { leaveForeignFolders } from './foreignFolders.mjs'

const LIBRARIES = '/usr/lib/x86_64-linux-gnu'

test.each([
  {
    from: 'an editor from a snap',
    own: {
      PATH: '/snap/bin:/usr/bin',
      HOME: '/home/ana',
      KOVRA_DATA: '/home/ana/snap/code/common/memos',
      XDG_CONFIG_HOME: '/home/ana/snapshots',
      XDG_DATA_HOME: '/data/ana',
      XDG_DATA_HOME_VSCODE_SNAP_ORIG: '/data/ana',
      XDG_DATA_DIRS: '/usr/share/ubuntu:/usr/share/:/var/lib/snapd/desktop',
    },
    set: {
      XDG_DATA_HOME: '/home/ana/snap/code/182/.local/share',
      XDG_DATA_DIRS: '/home/ana/snap/code/182:/snap/code/182/usr/share',
      GTK_PATH: `/snap/code/182${LIBRARIES}/gtk-3.0`,
      GIO_MODULE_DIR: '/home/ana/snap/code/common/.cache/gio-modules',
      LOCPATH: '/var/lib/snapd/snap/code/x1/usr/lib/locale',
      LD_LIBRARY_PATH: `/snap/core20/current${LIBRARIES}`,
      VSCODE_INSPECTOR_OPTIONS: '{"execPath":"/snap/node/9700/bin/node"}',
    },
  },
  {
    from: 'an editor from an AppImage',
    own: { LD_LIBRARY_PATH: '/opt/lib', XDG_DATA_HOME: '/data/ana' },
    set: { LD_LIBRARY_PATH: '/tmp/.mount_CursorX1/usr/lib', APPDIR: '/tmp/.mount_CursorX1' },
  },
])('in a terminal with the settings of $from, all is as in any other', ({ own, set }) => {
  const environment: NodeJS.ProcessEnv = { ...own }
  // The editor's value goes in front of the user's, as in "/tmp/.mount_CursorX1/usr/lib:/opt/lib",
  // from which only "/opt/lib" may remain. A name that the user had not set gets the editor's
  // value alone and has to vanish.
  for (const [name, value] of Object.entries(set))
    environment[name] = [value, environment[name]].filter(Boolean).join(':')
  // Works on the copy, so `own` stays as it was for the comparison.
  leaveForeignFolders(environment)
  expect(environment).toEqual(own)
})
