/**
 * Which messages the page of each window may send. The desktop layer refuses all others before the
 * host sees them, so a page that shows a memo in a small window can't change the settings, say.
 */
import type { HostCommands, HostRequests } from './messages'
import type { WindowRole } from './windowRole'

export type PageChannel = keyof HostCommands | keyof HostRequests

/** What every page of the application may send. */
const COMMON = [
  'page-console',
  'openUrl',
  'get-os-version',
  'get-machine-id',
  'get-network-status',
] as const satisfies readonly PageChannel[]

export const CHANNELS_BY_ROLE: Readonly<Record<WindowRole, readonly PageChannel[]>> = {
  main: [
    ...COMMON,
    'page-view',
    'handled-messages',
    'deep-link:ready',
    'deep-link:detach',
    'boot-recovery:ack',
    'appEnvConfig',
    'restartApp',
    'reload',
    'goBack',
    'goForward',
    'appRate',
    'huawei-account-login',
    'login-page-content-protection',
    'openNewWindow',
    'pinMain',
    'appStartup',
    'getAppStartup',
    'send-notification',
    'appUser',
    'appLanguageChange',
    'appDarkModeToggle',
    'appUiSetting',
    'trayFeatureChange',
    'setNewNoteCloseAfterPublish',
    'getNewNoteCloseAfterPublish',
    'setDisableSystemProxy',
    'getDisableSystemProxy',
    'hotkey-change',
    'hotkey-capture',
    'get-refused-hotkeys',
    'setSpellChecking',
    'forget-pictures',
    'credentials:status',
    'credentials:list',
    'credentials:get',
    'credentials:save',
    'credentials:delete',
    'get-network-monitor-status',
    'get-log-path',
    'get-all-log-files',
    'read-log-file',
    'export:pickDirectory',
    'export:pickFile',
    'export:ensureDir',
    'export:fileExists',
    'export:writeFile',
    'export:writeFileFromUrl',
    'export:cancel',
    'getTempSize',
    'delAllOrBigtemp',
    'boot-recovery:plant-test-crash',
    'editor:detach-draft',
  ],
  loader: [],
  recovery: ['page-console', 'boot-recovery:ready', 'boot-recovery:retry', 'boot-recovery:backup-and-wipe'],
  'quick-note': [
    ...COMMON,
    'page-view',
    'closeTrayWindow',
    'pin',
    'resize-tray',
    'tray-memo-created',
    'window-transfer:result',
  ],
  'pinned-memo': [...COMMON],
  agent: [...COMMON, 'window-transfer:result'],
}

export const mayUse = (role: WindowRole, channel: string): channel is PageChannel =>
  (CHANNELS_BY_ROLE[role] as readonly string[]).includes(channel)
