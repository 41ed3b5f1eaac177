/** Keyboard shortcuts that work while another program has the focus. The user changes their keys. */
import { isRecord, isText } from '@common/checks'
import { belongsToTexts } from '@common/hotkeys'
import { createSharedObject, type GlobalHotkeys } from './app/sharedObject'
import type { HostBasics } from './basics'
import { EnhancedLogger } from './log/logging'
import type { SystemName } from './platform/desktop'
import type { WindowManager } from './windows/windowManager'

const log = new EnhancedLogger('shortcuts')

interface ShortcutNeeds extends Pick<HostBasics, 'desktop' | 'shared' | 'store'> {
  windowManager: WindowManager
  tray: { readonly isCreated: boolean }
}

interface ShortcutAction {
  /** Where the current key lies; menus show the same one. */
  globalKey: keyof GlobalHotkeys
  /** Absent for a key that only menus use. */
  run?: (needs: ShortcutNeeds) => unknown
  notOn?: SystemName
  isEnabled?: (needs: ShortcutNeeds) => boolean
}

const globalShortcutActions: Readonly<Record<string, ShortcutAction>> = {
  new: {
    globalKey: 'trayHotKey',
    run: ({ tray, windowManager }) => tray.isCreated && windowManager.trayWindow.toggle(),
    notOn: 'ohos',
  },
  open: {
    globalKey: 'openHotKey',
    run: ({ windowManager }) => windowManager.mainWindow.toggleWindow(),
    notOn: 'ohos',
  },
  reload: { globalKey: 'reloadHotKey' },
  settings: {
    globalKey: 'settingHotKey',
    run: ({ windowManager }) => windowManager.mainWindow.loadAccount(),
    notOn: 'mac',
  },
  agent: {
    globalKey: 'agentHotKey',
    run: ({ windowManager }) => windowManager.agentWindowHotkey(),
    isEnabled: ({ windowManager }) => windowManager.agentWindow.isEnabled,
  },
}

export class ShortcutsManager {
  /** The action that each registered key runs. */
  private readonly registeredShortcuts = new Map<string, string>()
  private readonly refused = new Set<string>()
  /** The actions whose keys are let through while the user presses a new one. */
  private paused: string[] = []
  /** Each change waits for the one before: the system answers late whether a key is free. */
  private lastChange: Promise<unknown> = Promise.resolve()

  constructor(private readonly needs: ShortcutNeeds) {
    needs.windowManager.mainWindow.on('left', () => this.releaseWindowShortcuts())
  }

  async init(): Promise<void> {
    if (!(await this.loadSavedHotkeys())) await this.inTurn(() => this.registerGlobalShortcuts())
  }

  private async registerGlobalShortcuts(): Promise<void> {
    for (const action of Object.keys(globalShortcutActions)) await this.registerShortcut(action)
  }

  private inTurn(change: () => Promise<void>): Promise<void> {
    const result = this.lastChange.then(change)
    this.lastChange = result.catch(() => undefined)
    return result
  }

  private async loadSavedHotkeys(): Promise<boolean> {
    const saved = this.needs.store.get('hotkeys')
    if (!Array.isArray(saved) || saved.length === 0) {
      log.info('No saved hotkeys found, will use defaults')
      return false
    }
    log.info('Loading saved hotkeys from store')
    await this.updateShortcuts(saved)
    return true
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
      } else for (const action of this.paused.splice(0)) await this.registerShortcut(action)
    })
  }

  /** The agent's keys are other programs' while it is switched off. */
  refreshAgentShortcut(): Promise<void> {
    return this.inTurn(async () => {
      for (const [key, action] of this.registeredShortcuts)
        if (action === 'agent') this.unregisterShortcutByKey(key)
      this.refused.delete('agent')
      await this.registerShortcut('agent')
    })
  }

  /** The actions whose keys another program holds, or the desktop doesn't know. */
  async refusedActions(): Promise<string[]> {
    await this.lastChange
    return [...this.refused]
  }

  private async applyHotkeys(hotkeys: readonly unknown[]): Promise<void> {
    const usual = createSharedObject(this.needs.desktop.system)
    this.paused = []
    this.refused.clear()
    for (const action of Object.keys(globalShortcutActions)) this.unregisterShortcut(action)
    for (const [action, { globalKey }] of Object.entries(globalShortcutActions)) {
      const hotkey = hotkeys.find((entry) => isRecord(entry) && entry.action === action)
      // Menus must not go on with a key that the user has given up.
      this.needs.shared[globalKey] = isRecord(hotkey) ? '' : usual[globalKey]
      if (!isRecord(hotkey) || !isText(hotkey.key) || hotkey.key === '') continue
      const isMac = this.needs.desktop.system === 'mac'
      if (belongsToTexts(hotkey.key, isMac)) {
        log.warn(`The shortcut ${hotkey.key} for action ${action} would be missing wherever one writes`)
        continue
      }
      const modifier = isMac ? 'Meta' : 'Ctrl'
      this.needs.shared[globalKey] = hotkey.key.replaceAll(modifier, 'CommandOrControl')
      await this.registerShortcut(action)
    }
  }

  async registerShortcut(action: string): Promise<boolean> {
    const { desktop, shared } = this.needs
    const shortcut = globalShortcutActions[action]
    if (!shortcut) {
      log.warn(`No config found for action: ${action}`)
      return false
    }
    const { run, notOn, isEnabled, globalKey } = shortcut
    if (!run || notOn === desktop.system || isEnabled?.(this.needs) === false) return false
    const key = shared[globalKey]
    if (!key) return false
    this.unregisterShortcutByKey(key)
    const isRegistered = await desktop.shortcuts.register(key, () => {
      try {
        run(this.needs)
      } catch (error) {
        log.error(`Error executing handler for action ${action}:`, error)
      }
    })
    if (isRegistered) {
      this.registeredShortcuts.set(key, action)
      log.info(`Registered shortcut: ${key} for action: ${action}`)
    } else {
      this.refused.add(action)
      log.warn(`Failed to register shortcut: ${key} for action: ${action}`)
    }
    return isRegistered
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
    this.unregisterShortcut('reload')
    this.unregisterShortcut('settings')
  }

  unregisterGlobalShortcuts(): void {
    for (const key of [...this.registeredShortcuts.keys()]) this.unregisterShortcutByKey(key)
  }
}
