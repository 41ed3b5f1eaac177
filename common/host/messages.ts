/**
 * Every message between the host and its pages. The host checks each payload before it acts on it;
 * pages call these channels through `HostBridge` alone.
 */
import type { User } from '../service/answer'
import type { ExportRequests } from './exportMessages'
import type { MacCommands, MacRequests } from './macMessages'
import type { SharedState } from './sharedState'
import type { UpdateCommands, UpdateEnvelopes } from './updates'
import type { AgentWindowRequest, WindowCommands, WindowPushes, WindowRequests } from './windowMessages'

export type { CachedImage, SharedState } from './sharedState'
export type { WindowRole } from './windowRole'

export interface HotkeyRecord {
  action: string
  /** A list holds alternatives, any of which triggers the action. */
  key: string | readonly string[]
}

/** Messages to the host that expect nothing back. */
export interface HostCommands extends WindowCommands, UpdateCommands, MacCommands {
  'deep-link:ready': void
  'deep-link:detach': void
  'boot-recovery:ack': void
  appEnvConfig: Record<string, unknown>
  restartApp: void
  reload: void
  goBack: void
  goForward: void
  openNewWindow: string
  openUrl: string
  /** Opens the page of the application in the store of macOS, to write a review. */
  appRate: void
  'huawei-account-login': void
  'login-page-content-protection': boolean
  pinMain: boolean
  appStartup: 'on' | 'off'
  /** A click on it follows `link`, one of the client's own. */
  'send-notification': { title: string; body: string; icon?: string; link?: string }
  /** The signed-in user, or an empty text when nobody is signed in. */
  appUser: User | ''
  /** Whether the client is locked. */
  appLock: boolean
  appLanguageChange: string
  appDarkModeToggle: string
  trayFeatureChange: 'newNote' | 'openApp' | 'openAgent' | 'close'
  setNewNoteCloseAfterPublish: boolean
  setDisableSystemProxy: boolean | string | number
  'hotkey-change': readonly HotkeyRecord[]
  /** While the user presses keys for an action, those that work everywhere are let through to the page. */
  'hotkey-capture': boolean
  setSpellChecking: boolean
  /** The messages on "main-process-messages" that the page acts on by now. Menus offer nothing else. */
  'handled-messages': readonly string[]
  /** How far the first view of the page is. A hidden page can render, but paints only once it is shown. */
  'page-view': 'rendered' | 'painted'
  /** What a page wrote to its console: the method's name and its arguments as texts. */
  'page-console': { method: ConsoleMethod; values: readonly string[] }
  /** Asks how much room the kept pictures take: "callbackTempSize" tells. */
  getTempSize: void
  /** Deletes the kept pictures of at least so many megabytes. */
  delAllOrBigtemp: number | string
  /** Hides the quick-note window. */
  closeTrayWindow: void
  /** Keeps the quick-note window on top of others, or no longer. */
  pin: boolean
  /** The height that the quick-note window needs to show its whole text. */
  'resize-tray': { height: number }
  /** A memo of the quick-note window is stored: it is pinned in that place or the window hides, and the main page sends the memo on. */
  'tray-memo-created': { slug: string }
  /** Whether the quick-note window holds words that are no memo yet. It stays for as long. */
  'tray-unsaved': boolean
  'window-transfer:result': { id: string; ok: boolean; retry?: boolean }
  'boot-recovery:ready': void
}

export type ConsoleMethod = 'log' | 'info' | 'warn' | 'error' | 'time' | 'timeEnd' | 'timeLog'

export interface RefusedHotkey {
  action: string
  /** Another program holds them, or this desktop lets no program listen for keys. */
  reason: 'taken' | 'unheard'
}

/** Messages to the host that await exactly one answer. */
export interface HostRequests extends ExportRequests, WindowRequests, MacRequests {
  /** The actions whose keys the desktop would not give when they were asked for last. */
  'get-refused-hotkeys': { payload: void; answer: readonly RefusedHotkey[] }
  'credentials:status': { payload: void; answer: CredentialStatus }
  'credentials:list': { payload: { query?: string }; answer: readonly string[] }
  /** Answers an empty text for none. With `requirePrompt`, also on a Mac that can't ask for Touch ID now. */
  'credentials:get': {
    payload: string | { account: string; requireBiometric?: boolean; requirePrompt?: boolean }
    answer: string
  }
  'credentials:save': { payload: { account: string; password: string }; answer: boolean }
  'credentials:delete': { payload: string | { account: string }; answer: boolean }
  getAppStartup: { payload: void; answer: boolean | null }
  'get-os-version': {
    payload: void
    answer: { platform: string; release: string; arch: string; version: string }
  }
  'get-machine-id': { payload: boolean | void; answer: string }
  'get-network-status': { payload: void; answer: boolean }
  'get-network-monitor-status': { payload: void; answer: Record<string, unknown> }
  getNewNoteCloseAfterPublish: { payload: void; answer: boolean }
  getDisableSystemProxy: { payload: void; answer: boolean }
  'get-log-path': { payload: void; answer: string }
  'get-all-log-files': { payload: void; answer: readonly string[] }
  'read-log-file': { payload: string; answer: string }
  /** Makes every later start fail, to try the recovery out. The client ends at once. */
  'boot-recovery:plant-test-crash': { payload: void; answer: { ok: boolean } }
  /** Opens the quick-note window with a text of the main window; answers whether it took the text. */
  'editor:detach-draft': { payload: DetachedDraft; answer: boolean }
  'boot-recovery:retry': { payload: void; answer: RecoveryResult }
  'boot-recovery:backup-and-wipe': { payload: void; answer: RecoveryResult }
}

/** Whether passwords can be saved in the system's keychain, and read behind Touch ID. */
export interface CredentialStatus {
  platform: string
  isCredentialPlatform: boolean
  hasKeychainModule: boolean
  keychainModuleLoadError: string
  canPromptTouchID: boolean
}

/** An unsent memo on its way to the quick-note window. */
export interface DetachedDraft {
  /** HTML */
  content?: string
  /** Records of uploaded attachments. */
  files?: readonly object[]
  /** The id under which the database, which all windows share, holds the attachments with the files themselves. */
  draftKey?: string
  /** Where the editor stands on the screen: the window opens there. */
  anchor?: { x: number; y: number }
}

export type RecoveryResult =
  { ok: true; backupDir?: string } | { ok: false; error?: string; isDataIntact?: boolean }

/** A record handed from the host to the page of a window, sent again until the page takes it. */
export interface WindowTransfer {
  id: string
  kind: 'memo-draft' | 'agent-draft'
  data: unknown
  /** From then on, in milliseconds, a page that has not begun to take it leaves it to its first window. */
  endsAt: number
}

/** A message from the host to a page: what happened, and what it is about. */
export interface IpcEnvelope<Type extends string = string, Data = unknown> {
  type: Type
  data?: Data
}

/** What the host tells the page of the main window. A page ignores a type that it doesn't know. */
export interface MainEnvelopes extends UpdateEnvelopes {
  /** Show the preferences. */
  'load-account': undefined
  sync: undefined
  /** A small window asks for a sync. */
  'sync-now': undefined
  reload: undefined
  /** Sign the user out. */
  logout: undefined
  'open-feedback': undefined
  'open-help': undefined
  /** Ask the user, then clear the local storage and reload. */
  clear: undefined
  /** The window came into sight. The shortcuts are as last stored by the host. */
  'main-window-show': readonly HotkeyRecord[] | undefined
  /** The window is gone from sight: lock the client if the user wants that. */
  'lock-on-window-leave': undefined
  /** Whether this is the first start after an update. */
  'app-launch-with-updated': boolean
  /** True where the disk was full, and has room for drafts now. */
  'before-app-quit': true | undefined
  /** A `kovra://` link that the user followed. */
  'open-deep-link': string
  /** The link of a notice that the user clicked. It is the page's own, and may lead anywhere. */
  'open-notice': string
  /** Open a memo, by its slug. */
  openMemo: string
  /** Show the memos of a tag that was clicked in another window. */
  tagClicked: string
  /** The agent's shortcut or menu item was used: the page's panel answers, or the page asks for the agent window. */
  'agent-window-hotkey': AgentWindowRequest | undefined
  'agent-window-state': { open: boolean }
}

export type MainEnvelope = {
  [Type in keyof MainEnvelopes]: { type: Type; data?: MainEnvelopes[Type] }
}[keyof MainEnvelopes]

/** The channels on which a page hears from the host, with what arrives there. */
export interface HostPushes extends WindowPushes {
  'main-process-messages': MainEnvelope
  /** The quick-note window has come up: its editor takes the focus. */
  'tray-process-messages': IpcEnvelope<'show'>
  /** Megabytes, with two decimals. */
  callbackTempSize: string
  'network-status-changed': boolean
  'huawei-account-login-result': { data: unknown }
  'apple-account-login-by-identity-token-web': { data: string }
  'close-new-window': undefined
  'window-transfer': WindowTransfer
}

/** What a page may ask of the host: the one road out of a page, the same in a window and in a browser. */
export interface HostBridge {
  /** "browser" when the page runs without a desktop host. */
  readonly kind: 'desktop' | 'browser'
  /** The number of the window that shows this page, 0 in a browser. */
  readonly windowId: number
  readonly shared: Readonly<SharedState>
  send<Name extends keyof HostCommands>(
    channel: Name,
    ...payload: HostCommands[Name] extends void ? [] : [HostCommands[Name]]
  ): void
  request<Name extends keyof HostRequests>(
    channel: Name,
    ...payload: HostRequests[Name]['payload'] extends void ? [] : [HostRequests[Name]['payload']]
  ): Promise<HostRequests[Name]['answer']>
  /** Answers a function that ends the listening. */
  listen<Name extends keyof HostPushes>(
    channel: Name,
    listener: (message: HostPushes[Name]) => void,
  ): () => void
  /**
   * The files that the user just dropped or pasted, pictures of the clipboard included. Ask while the
   * event is being handled: the web view hides them from the event itself. Nothing else can be read so.
   */
  filesOf(event: DragEvent | ClipboardEvent): Promise<File[]>
}
