/** Keyboard shortcuts that work while another program has the focus. The user changes their keys. */
import { isRecord, isText, listOf } from '@common/checks'
import type { RefusedHotkey } from '@common/host/messages'
import { belongsToTexts, type HostAction } from '@common/hotkeys'
import { createSharedObject, type GlobalHotkeys } from './app/sharedObject'
import type { HostBasics } from './basics'
import { EnhancedLogger } from './log/logging'
import type { ShortcutOutcome, SystemName } from './platform/desktop'
import type { WindowManager } from './windows/windowManager'

const log = new EnhancedLogger('shortcuts')

/** A user who still reads the question has refused nothing. */
const PATIENCE = 10_000
/** Where the settings keep the keys that the user refused, when the desktop asked. Another key is a reason to ask again. */
const UNWANTED = 'unwantedShortcuts'

const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))

interface ShortcutNeeds extends Pick<HostBasics, 'desktop' | 'shared' | 'store' | 'translator'> {
  windowManager: WindowManager
  tray: { readonly isCreated: boolean }
}

interface ShortcutAction {
  /** The menu item that does the same. */
  label: string
  /** Where the current key lies; menus show the same one. */
  globalKey: keyof GlobalHotkeys
  /** Absent for a key that only menus use. */
  run?: (needs: ShortcutNeeds) => unknown
  notOn?: SystemName
  isEnabled?: (needs: ShortcutNeeds) => boolean
}

const globalShortcutActions: Readonly<Record<string, ShortcutAction>> = {
  new: {
    label: 'electron.menu.tray.show',
    globalKey: 'trayHotKey',
    run: ({ tray, windowManager }) => tray.isCreated && windowManager.trayWindow.toggle(),
    notOn: 'ohos',
  },
  open: {
    label: 'electron.menu.tray.open',
    globalKey: 'openHotKey',
    run: ({ windowManager }) => windowManager.openHotkey(),
    notOn: 'ohos',
  },
  reload: { label: 'electron.menu.application.view.reload', globalKey: 'reloadHotKey' },
  settings: {
    label: 'electron.menu.tray.settings',
    globalKey: 'settingHotKey',
    run: ({ windowManager }) => windowManager.mainWindow.loadAccount(),
    notOn: 'mac',
  },
  agent: {
    label: 'electron.menu.tray.agent',
    globalKey: 'agentHotKey',
    run: ({ windowManager }) => windowManager.agentWindowHotkey(),
    isEnabled: ({ windowManager }) => windowManager.agentWindow.isEnabled,
  },
} satisfies Record<HostAction, ShortcutAction>

export class ShortcutsManager {
  /** The action that each registered key runs. */
  private readonly registeredShortcuts = new Map<string, string>()
  private readonly refused = new Map<string, RefusedHotkey['reason']>()
  /** The actions whose keys are let through while the user presses a new one. */
  private paused: string[] = []
  /** After a sign-in the page tells which keys its user has, and last whether they have the agent. */
  isAllTold = false
  /** Each change waits for the one before: the system answers late whether a key is free. */
  private lastChange: Promise<unknown> = Promise.resolve()

  constructor(private readonly needs: ShortcutNeeds) {
    needs.windowManager.mainWindow.on('left', () => this.releaseWindowShortcuts())
  }

  /** The menus can show the keys at once. Taking them may wait for the user, whom some desktops ask. */
  init(): void {
    const saved = this.needs.store.get('hotkeys')
    const hasSaved = Array.isArray(saved) && saved.length > 0
    log.info(hasSaved ? 'Loading saved hotkeys from store' : 'No saved hotkeys found, will use defaults')
    const actions = hasSaved ? this.chooseKeys(saved) : Object.keys(globalShortcutActions)
    this.isAllTold = this.isSignedIn
    void this.inTurn(() => this.registerShortcuts(actions))
  }

  private get isSignedIn(): boolean {
    const user = this.needs.store.get('user')
    return isRecord(user) && Boolean(user.id)
  }

  /** All at once, so that a desktop which asks the user does so only once. */
  private async registerShortcuts(actions: readonly string[]): Promise<void> {
    const isForAllPrograms = this.mayAskFor(actions)
    await Promise.all(actions.map((action) => this.registerShortcut(action, isForAllPrograms)))
  }

  /** Nobody is asked before the keys are of use to them and all are known, nor again for those that they refused. */
  private mayAskFor(actions: readonly string[]): boolean {
    const { desktop } = this.needs
    if (!desktop.shortcuts.asksUser) return true
    const keys = actions.flatMap((action) => this.findKey(action) ?? [])
    return this.isSignedIn && this.isAllTold && keys.some((key) => !this.unwanted.includes(key))
  }

  private get unwanted(): readonly string[] {
    return this.needs.store.get(UNWANTED, [], listOf(isText))
  }

  private inTurn(change: () => Promise<void>): Promise<void> {
    const result = this.lastChange.then(change)
    this.lastChange = result.catch(() => undefined)
    return result
  }

  /** Takes over the keys of the page's list. An action that the list lacks stays without a shortcut. */
  updateShortcuts(hotkeys: readonly unknown[]): Promise<void> {
    return this.inTurn(() => this.applyHotkeys(hotkeys))
  }

  /** Lets all keys through to the page, and takes them again. A new list ends the pause too. */
  pause(isPaused: boolean): Promise<void> {
    return this.inTurn(async () => {
      if (isPaused) {
        this.paused.push(...this.registeredShortcuts.values())
        this.unregisterGlobalShortcuts()
      } else await this.registerShortcuts(this.paused.splice(0))
    })
  }

  /** The agent's keys are other programs' while it is switched off. The others may have waited for this word. */
  refreshAgentShortcut(): Promise<void> {
    return this.inTurn(async () => {
      this.isAllTold = true
      const actions = new Set([...this.registeredShortcuts.values(), 'agent'])
      this.unregisterGlobalShortcuts()
      this.refused.clear()
      await this.registerShortcuts([...actions])
    })
  }

  async refusedActions(): Promise<RefusedHotkey[]> {
    await this.lastChange
    return [...this.refused].map(([action, reason]) => ({ action, reason }))
  }

  private async applyHotkeys(hotkeys: readonly unknown[]): Promise<void> {
    this.paused = []
    this.refused.clear()
    for (const action of Object.keys(globalShortcutActions)) this.unregisterShortcut(action)
    await this.registerShortcuts(this.chooseKeys(hotkeys))
  }

  /** Answers the actions that have a key in the list. */
  private chooseKeys(hotkeys: readonly unknown[]): string[] {
    const { desktop, shared } = this.needs
    const usual = createSharedObject(desktop.system)
    const isMac = desktop.system === 'mac'
    return Object.entries(globalShortcutActions).flatMap(([action, { globalKey }]) => {
      const hotkey = hotkeys.find((entry) => isRecord(entry) && entry.action === action)
      // Menus must not go on with a key that the user has given up.
      shared[globalKey] = isRecord(hotkey) ? '' : usual[globalKey]
      if (!isRecord(hotkey) || !isText(hotkey.key) || hotkey.key === '') return []
      if (belongsToTexts(hotkey.key, isMac)) {
        log.warn(`The shortcut ${hotkey.key} for action ${action} would be missing wherever one writes`)
        return []
      }
      shared[globalKey] = hotkey.key.replaceAll(isMac ? 'Meta' : 'Ctrl', 'CommandOrControl')
      return [action]
    })
  }

  /** The key that runs the action everywhere, if it is one of those that do. */
  private findKey(action: string): string | null {
    const { desktop, shared } = this.needs
    const shortcut = globalShortcutActions[action]
    if (!shortcut) log.warn(`No config found for action: ${action}`)
    if (!shortcut?.run || shortcut.notOn === desktop.system || shortcut.isEnabled?.(this.needs) === false)
      return null
    return shared[shortcut.globalKey] || null
  }

  async registerShortcut(action: string, isForAllPrograms = true): Promise<boolean> {
    const { desktop, translator } = this.needs
    const key = this.findKey(action)
    if (!key) return false
    const { run, label } = globalShortcutActions[action]!
    this.unregisterShortcutByKey(key)
    const act = (): void => {
      try {
        run?.(this.needs)
      } catch (error) {
        log.error(`Error executing handler for action ${action}:`, error)
      }
    }
    // Refused keys work within the client, until they are given up like the others.
    this.registeredShortcuts.set(key, action)
    const shortcut = { accelerator: key, description: translator.$t(label).trim(), isForAllPrograms }
    const answer = desktop.shortcuts.register(shortcut, act).then((outcome) => {
      if (isForAllPrograms) this.rememberWish(key, outcome)
      return this.takeOutcome(action, key, this.unwanted.includes(key) ? 'refused' : outcome)
    })
    return desktop.shortcuts.asksUser ? Promise.race([answer, pause(PATIENCE).then(() => true)]) : answer
  }

  private takeOutcome(action: string, key: string, outcome: ShortcutOutcome): boolean {
    if (outcome === 'registered') {
      log.info(`Registered shortcut: ${key} for action: ${action}`)
      return true
    }
    log.warn(`Failed to register shortcut: ${key} for action: ${action}`, outcome)
    // The user may have answered late, and have another key by now.
    if (this.registeredShortcuts.get(key) === action)
      this.refused.set(action, outcome === 'unheard' ? 'unheard' : 'taken')
    return false
  }

  private rememberWish(key: string, outcome: ShortcutOutcome): void {
    const others = this.unwanted.filter((unwanted) => unwanted !== key)
    if (outcome === 'refused') this.needs.store.set(UNWANTED, [...others, key])
    else if (outcome === 'registered') this.needs.store.set(UNWANTED, others)
  }

  unregisterShortcut(action: string): boolean {
    const shortcut = globalShortcutActions[action]
    return shortcut !== undefined && this.unregisterShortcutByKey(this.needs.shared[shortcut.globalKey])
  }

  unregisterShortcutByKey(key: string): boolean {
    if (!this.registeredShortcuts.delete(key)) return false
    this.needs.desktop.shortcuts.unregister(key)
    log.info(`Unregistered shortcut: ${key}`)
    return true
  }

  /** The keys that mean something only beside the main window are other programs' while it is out of sight. */
  private releaseWindowShortcuts(): void {
    // GNOME forgets that its user agreed to a key that is given up, and would ask at each start.
    if (this.needs.desktop.shortcuts.asksUser) return
    this.unregisterShortcut('reload')
    this.unregisterShortcut('settings')
  }

  unregisterGlobalShortcuts(): void {
    for (const key of [...this.registeredShortcuts.keys()]) this.unregisterShortcutByKey(key)
  }
}
