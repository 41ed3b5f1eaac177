/** What a ticket tells of the client that sent it. */
import { isRecord, isText } from '@common/checks'
import { applicationVersion, compareDottedVersions } from '@common/versions'
import { snackbarService } from '@web/kit'
import { environment, host, isOhos } from '@web/services'
import { getWebviewAppVersion } from '@web/services/address/webviewContext'
import { translate } from '@web/shell/i18n'
import { useBizConfigStore } from '@web/store/modules/bizConfig'

/**
 * Both fields are spread into the ticket by `send`, and `remindOfUpgrade` looks for the newest
 * version by the same `platform`.
 */
export interface Device {
  platform: string
  version: string
}

const DESKTOPS: Record<string, string> = { darwin: 'mac', win32: 'windows', linux: 'linux' }

/**
 * The order of the tests decides: a user agent naming both OpenHarmony and Android counts as
 * "Harmony". With "kovra-Android/312 kovra-Model/X9" the answer is "Android/312/X9"; if either
 * part is missing it is plain "Android". `prepareBugTraceLog` compares the result with "web".
 */
export function getFeedbackPlatform(userAgent: string): string {
  if (/iPad|iPhone|iPod/.test(userAgent)) return 'iOS'
  if (/OpenHarmony/i.test(userAgent)) return 'Harmony'
  if (!/android/i.test(userAgent)) return 'web'
  const version = /kovra-Android\/(\d+)/.exec(userAgent)?.[1]
  const model = /kovra-Model\/(\S+)/.exec(userAgent)?.[1]
  return version && model ? `Android/${version}/${model}` : 'Android'
}

export async function readDevice(versionInAddress?: string): Promise<Device> {
  // An empty version in the address is passed over like a missing one, because of `||`.
  if (host.kind !== 'desktop')
    return {
      platform: getFeedbackPlatform(environment.userAgent),
      version: versionInAddress || getWebviewAppVersion(environment) || applicationVersion,
    }
  // A failed request becomes null, so the ticket still goes out, with "desktop" and the
  // application's own version.
  const system = await host.request('get-os-version').catch(() => null)
  return {
    platform: DESKTOPS[system?.platform ?? ''] ?? 'desktop',
    version: system?.version || applicationVersion,
  }
}

/** A newer desktop client may have mended what was reported. */
export async function remindOfUpgrade({ platform, version }: Device): Promise<void> {
  if (host.kind !== 'desktop' || isOhos()) return
  const { byKey } = await useBizConfigStore().loadBizConfig({ configKeys: ['biz_app_version'] })
  // The entry is looked up by the names of `DESKTOPS`, such as "mac", not by "darwin".
  const clients = byKey.biz_app_version?.config.clients
  const client = isRecord(clients) && clients[platform]
  const latest = isRecord(client) && client.latest_version
  // Equal versions say nothing: 1.4.0 against 1.4.0 ends here, and so does a missing or empty
  // `latest_version`.
  if (!isText(latest) || !latest || compareDottedVersions(version, latest) >= 0) return
  const message = translate('components.sheetPages.feedback.upgradeReminder')
  snackbarService.show({ type: 'warning', message, duration: 0, closable: true })
}
