/** The desktop on Linux: GTK windows and WebKit pages, drawn by a program of their own. */
import { join } from 'node:path'
import { initialSharedState } from '@common/host/sharedState'
import type { Desktop, DesktopOptions, Display, WindowOptions } from '../desktop'
import { Listeners } from '../listeners'
import { gtkAccelerator } from './accelerators'
import {
  introduceToGnome,
  openLinksWith,
  renewLoginCommand,
  setStartsAtLogin,
  startsAtLogin,
} from './desktopEntries'
import type { Handlers } from './link'
import { MenuBook } from './menuBook'
import { isGnome } from './ownNames'
import { NO_DISPLAY_EXIT_CODE, type HostMessages } from './protocol'
import { SchemeAnswers } from './schemeAnswers'
import { startShell } from './shellProcess'
import { openTestChannel } from './testChannel'
import { LinuxWindow } from './window'

/** Built beside the host: the desktop program, and the script that joins its pages to the host. */
const PROGRAM = join(import.meta.dirname, 'shell.js')
const BRIDGE = join(import.meta.dirname, 'bridge.js')
const ICON = join(import.meta.dirname, '../web/icons/icon.png')

/** Set by tests alone: where to open the socket through which they speak with the desktop program. */
const TEST_CHANNEL = process.env.KOVRA_TEST_CHANNEL

/** What starts the client with all that it needs, at login for instance. */
const START_COMMAND = ['/bin/sh', join(import.meta.dirname, '../../scripts/open.sh'), process.execPath]

/**
 * What the handlers below pass on to the host's listeners, with the value each event carries. A
 * void event only says that something changed.
 */
interface DesktopEvents {
  displays: void
  theme: boolean
  tray: boolean
  picture: string
  quit: void
  lost: string
}

/** The system ends a program with it whose libraries don't fit each other. */
const WRONG_LIBRARIES_EXIT_CODE = 127

/** Nothing is wrong with the client: a later start, or one from another terminal, may open its windows. */
export class NoWindows extends Error {}

/** Settles when windows can be made. Start it early, and do other things meanwhile. */
export async function openLinuxDesktop({ folders }: DesktopOptions): Promise<Desktop> {
  // The handlers and the returned desktop share the state from here on: messages from the program
  // write it, and the getters read it without asking the program.
  const listeners = new Listeners<DesktopEvents>()
  const windows = new Map<number, LinuxWindow>()
  const menus = new MenuBook()
  const schemes = new SchemeAnswers()
  const notices = new Map<number, () => void>()
  const shortcuts = new Map<string, () => void>()
  let tray: Parameters<Desktop['tray']['show']>[0] | null = null
  let displays: readonly Display[] = []
  let isDark = false
  let isTrayShown = false
  // Counts windows and notices together: after window 1 a notice gets 2, and the next window 3.
  let lastNumber = 0
  let isQuitting = false

  // A failure is swallowed here, so that waiting for this in register can't reject. Outside GNOME
  // it is null, and waiting for it costs nothing.
  const isIntroduced = isGnome(process.env.XDG_CURRENT_DESKTOP)
    ? introduceToGnome(START_COMMAND, ICON).catch(() => undefined)
    : null

  // The promise runs its function at once, so the real resolver is in place before any handler can
  // call it.
  let announceReady = () => {}
  const ready = new Promise<void>((resolve) => (announceReady = resolve))
  const handlers: Handlers<HostMessages> = {
    ready: (state) => {
      ;({ displays, isDark, isTrayShown } = state)
      // Comes after the state is stored, so displays, theme and tray already answer rightly when
      // the desktop is handed out.
      announceReady()
    },
    'window.state': ({ id, order, state }) => windows.get(id)?.takeReport(order, state),
    'window.event': ({ id, happening }) => {
      windows.get(id)?.takeHappening(happening)
      // Only after the window itself has heard of its closing. Messages that still come for this
      // id then find no window and are passed over.
      if (happening.name === 'closed') windows.delete(id)
    },
    'page.message': ({ id, text }) => windows.get(id)?.takeMessage(text) ?? null,
    scheme: (question) => schemes.answer(question),
    quit: () => void listeners.tell('quit', undefined),
    'menu.chosen': ({ key, isChecked }) => menus.choose(key, isChecked),
    'tray.activate': () => tray?.activate(),
    'tray.menu': () => (tray ? menus.write('tray', tray.menu()) : []),
    'tray.shown': (isShown) => {
      // Set before the listeners are told, so one that reads isShown sees the new value.
      isTrayShown = isShown
      listeners.tell('tray', isShown)
    },
    // The program sends back the GTK spelling, which is also the key under which register stored
    // the function.
    shortcut: (accelerator) => shortcuts.get(accelerator)?.(),
    theme: (state) => {
      isDark = state.isDark
      listeners.tell('theme', isDark)
    },
    displays: (current) => {
      displays = current
      listeners.tell('displays', undefined)
    },
    'picture-loaded': (address) => void listeners.tell('picture', address),
    'notice.activated': (key) => notices.get(key)?.(),
  }
  const program = startShell(
    PROGRAM,
    {
      folders,
      bridgeFile: BRIDGE,
      iconFile: ICON,
      isAutomated: TEST_CHANNEL !== undefined,
      shared: initialSharedState('linux'),
    },
    handlers,
  )
  const { shell, ended } = program
  // This promise can only reject, so it loses the race below once the program is ready. The race
  // keeps listening to it, so its rejection at a later end doesn't count as unhandled.
  const failed = ended.then((reason) => {
    const { DISPLAY, WAYLAND_DISPLAY } = process.env
    if (reason === `exit code ${NO_DISPLAY_EXIT_CODE}`)
      throw new NoWindows(`The display ${DISPLAY || WAYLAND_DISPLAY || ''} does not answer.`)
    if (reason === `exit code ${WRONG_LIBRARIES_EXIT_CODE}`)
      throw new NoWindows('The libraries of this desktop don’t fit each other.')
    throw new Error(`The desktop did not start: ${reason}`)
  })
  await Promise.race([ready, failed])
  // Attached only after a good start: a program that ends earlier makes openLinuxDesktop throw and
  // is not also told as lost.
  void ended.then((reason) => {
    if (!isQuitting) listeners.tell('lost', reason)
  })
  if (TEST_CHANNEL) openTestChannel(TEST_CHANNEL, shell)

  return {
    system: 'linux',
    createWindow(options: WindowOptions) {
      const window = new LinuxWindow(++lastNumber, options, shell, menus)
      windows.set(window.id, window)
      return window
    },
    displays: () => displays,
    onDisplaysChange: (listener) => listeners.on('displays', listener),
    // The functions of the items stay in the menu book. The program gets the written entries and
    // names a chosen one by its key in menu.chosen.
    setMenu: (items) => shell.tell('menu.set', menus.write('application', items)),
    share: (changes) => shell.tell('share', changes),
    // A second start tells the running client by itself.
    onActivate: () => () => undefined,
    onLink: () => () => undefined,
    onQuit: (listener) => listeners.on('quit', listener),
    onLost: (listener) => listeners.on('lost', listener),
    endIfDeaf: () => void program.endIfDeaf(),
    quit() {
      // Must be set before the program ends, or the wanted end would be told as a loss.
      isQuitting = true
      return program.quit()
    },
    theme: {
      // A getter, since a plain property would keep the value from the moment the desktop was
      // handed out.
      get isDark() {
        return isDark
      },
      setSource: (source) => shell.tell('theme.source', source),
      onChange: (listener) => listeners.on('theme', listener),
    },
    tray: {
      get isShown() {
        return isTrayShown
      },
      show(options) {
        // Kept whole, because the program gets just the icon and the tooltip. It asks for the menu
        // through tray.menu, which calls options.menu() anew each time.
        tray = options
        shell.tell('tray.show', { icon: options.icon, tooltip: options.tooltip })
      },
      hide() {
        // From now on a late click does nothing, and a late question for the menu gets an empty
        // one.
        tray = null
        shell.tell('tray.hide', null)
      },
      bounds: () => null,
      onChange: (listener) => listeners.on('tray', listener),
    },
    shortcuts: {
      // There the portal of the desktop hears the keys, and most ask first.
      asksUser: Boolean(process.env.WAYLAND_DISPLAY),
      async register(shortcut, run) {
        const accelerator = gtkAccelerator(shortcut.accelerator)
        // Text that GTK can't express, such as "Hyper+K", is answered like a key somebody else
        // holds, without asking the program.
        if (!accelerator) return 'taken'
        // Stored before the program is asked, so that even the first press finds its function.
        shortcuts.set(accelerator, run)
        // On GNOME the desktop entries must be written, or have failed, before the keys are asked
        // for.
        await isIntroduced
        return shell.ask('shortcut.register', { ...shortcut, accelerator })
      },
      unregister(text) {
        const accelerator = gtkAccelerator(text)
        // Spellings that mean the same meet here: "Ctrl+K" also ends what "CmdOrCtrl+K"
        // registered, as both become "<Primary>k". The program hears of it only if the key was
        // registered.
        if (accelerator && shortcuts.delete(accelerator)) shell.tell('shortcut.unregister', accelerator)
      },
      unregisterAll() {
        for (const accelerator of shortcuts.keys()) shell.tell('shortcut.unregister', accelerator)
        shortcuts.clear()
      },
    },
    session: {
      serve: (scheme, answer) => schemes.serve(scheme, answer),
      setProxyMode: (mode) => shell.ask('proxy.mode', mode),
      findProxy: (address) => shell.ask('proxy.find', address),
      clearCache: () => shell.ask('cache.clear', null),
      setSpellChecking: (isOn) => shell.tell('spelling.check', isOn),
      onPictureLoaded: (listener) => listeners.on('picture', listener),
    },
    dialogs: {
      setTitles: (titles) => shell.tell('dialog.titles', titles),
      showMessage: (box, parent) => shell.ask('dialog.message', { ...box, parent: parent?.id ?? null }),
      chooseFiles: ({ title, kind, filters }, parent) =>
        shell.ask('dialog.files', { kind, title, filters, parent: parent?.id ?? null }),
      async chooseSavePath(options, parent) {
        const setup = { ...options, kind: 'save' as const, parent: parent?.id ?? null }
        // The program answers with a list for each kind of file dialog. Saving takes its first
        // path, and an empty list becomes null.
        return (await shell.ask('dialog.files', setup))[0] ?? null
      },
    },
    shell: {
      openAddress: (address) => shell.ask('address.open', address),
      showInFolder: (path) => shell.ask('folder.show', path),
      notify({ title, body, icon, click }) {
        const key = ++lastNumber
        // A function can't travel as JSON, so it waits here under the key, and the program gets
        // only the label.
        if (click) notices.set(key, click.run)
        shell.tell('notice.show', { key, title, body, icon: icon ?? null, click: click?.label ?? null })
      },
      copyPicture: (path) => shell.ask('picture.copy', path),
      printPdf: (page, target) => shell.ask('pdf.print', { page, target }),
      copyText: (text) => shell.tell('text.copy', text),
      setStartsAtLogin: (isOn) => setStartsAtLogin(isOn, START_COMMAND),
      startsAtLogin: async () => startsAtLogin(),
      async openOwnLinks() {
        // Does nothing without a login entry, so this never turns on the start at login for a user
        // who hasn't asked for it.
        await renewLoginCommand(START_COMMAND)
        await openLinksWith(START_COMMAND, ICON)
      },
    },
  }
}
