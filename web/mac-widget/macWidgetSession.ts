import { watchEffect } from 'vue'
import type { MacWidgetSession } from '@common/host/macMessages'
import { authSession, environment, host } from '@web/services'
import { getClientName, getDeviceId } from '@web/services/device'
import { pageLanguage } from '@web/shell/i18n'
import { useApiEnvStore, useRootStore } from '@web/store'

function currentSession(): MacWidgetSession | null {
  // Read before the session, which tells of its changes in another way: these are followed in any case.
  const setting = {
    userId: useRootStore().me?.id ?? '',
    apiEnv: useApiEnvStore().env || 'prod',
    language: pageLanguage(),
  }
  const session = authSession.getWidgetSession()
  if (!session?.accessToken) return null
  return {
    ...session,
    ...setting,
    deviceId: getDeviceId(environment),
    deviceModel: getClientName(environment),
    platform: 'mac',
  }
}

/** Keeps the widget's copy of the session current, for as long as the page lives. */
export function syncMacWidgetSession(): void {
  let sent = ''
  function send() {
    const session = currentSession()
    if (JSON.stringify(session) === sent) return
    sent = JSON.stringify(session)
    host.send('mac-widget:session', session)
  }
  watchEffect(send)
  authSession.subscribe(send)
}
