/** A folder of a snap, in the system or at home, or of an AppImage. */
const OF_A_PACKAGE = /\/snap\/[^/]+\/(x?\d+|common|current)(\/|$)|\/\.mount_/

/** What the user has chosen for kovra and Node.js, and where that may come from. */
const KEPT = /^(KOVRA_|NODE_|npm_|HOME$|PATH$)/

/**
 * An editor that comes as a snap or as an AppImage tells all that is started in its terminal to use its own libraries and
 * folders. Windows don't open with those libraries, and the folders go with the editor's next version. So a program begins
 * with this: what leads there counts neither for itself nor for all that it starts.
 */
export function leaveForeignFolders(environment = process.env) {
  if (process.platform !== 'linux') return
  for (const [name, value] of Object.entries(environment)) {
    if (KEPT.test(name) || !OF_A_PACKAGE.test(value)) continue
    // Some snaps keep what the user had chosen.
    const former = environment[`${name}_VSCODE_SNAP_ORIG`] || value
    const others = former.split(':').filter((path) => path.startsWith('/') && !OF_A_PACKAGE.test(path))
    if (others.length > 0) environment[name] = others.join(':')
    else delete environment[name]
  }
}
