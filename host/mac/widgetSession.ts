/** The widget of macOS runs outside the client. It finds the user's session in a file that only they can read. */
import { mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import type { MacWidgetSession } from '@common/host/macMessages'
import type { HostBasics } from '../basics'
import { EnhancedLogger } from '../log/logging'
import { writeSafely } from '../writeSafely'

/** The system allows a widget only so many refreshes: changes in quick succession share one. */
const REFRESHED_AFTER = 800
const LANGUAGES = ['zh', 'zh-TW', 'en']

const log = new EnhancedLogger('app')

export class MacWidgetSessionWriter {
  /** What the file holds: empty when there is none, null while that is not known. */
  private written: string | null = null
  private refreshing: NodeJS.Timeout | undefined

  constructor(private readonly needs: Pick<HostBasics, 'configuration' | 'desktop'>) {}

  updateSession(session: MacWidgetSession | null): void {
    const { configuration, desktop } = this.needs
    const widgets = desktop.mac?.widgets
    const text = session?.accessToken ? this.textOf(session) : ''
    if (!widgets || configuration.storeAddress !== null || text === this.written) return
    const folder = join(widgets.applicationDataFolder, 'kovra', 'widget')
    try {
      if (text) {
        mkdirSync(folder, { recursive: true, mode: 0o700 })
        writeSafely(join(folder, 'session.json'), text)
      } else rmSync(join(folder, 'session.json'), { force: true })
    } catch (error) {
      return log.warn(`[macWidget] ${text ? 'write' : 'clear'} session failed`, (error as Error).message)
    }
    this.written = text
    clearTimeout(this.refreshing)
    this.refreshing = setTimeout(() => {
      try {
        widgets.reloadAllTimelines()
      } catch (error) {
        log.warn('[macWidget] reload failed', error)
      }
    }, REFRESHED_AFTER)
  }

  private textOf(session: MacWidgetSession): string {
    const { page, version } = this.needs.configuration
    const { apiEnv, language = '' } = session
    const origin =
      ((apiEnv === 'test' || apiEnv === 'pre') && page.trialAddresses?.[apiEnv]) || page.serviceAddress
    return JSON.stringify({
      accessToken: session.accessToken,
      accessExpiresAt: session.accessExpiresAt ?? null,
      refreshToken: session.refreshToken ?? '',
      refreshExpiresAt: session.refreshExpiresAt ?? null,
      apiBase: `${origin}/api/v1`,
      authBase: `${origin}/api/v2`,
      appVersion: version,
      platform: 'mac',
      userId: String(session.userId ?? ''),
      language: LANGUAGES.includes(language) ? language : '',
      deviceId: session.deviceId ?? '',
      deviceModel: session.deviceModel || 'Mac',
    })
  }
}
