import { signParameters, type Parameters, type ParameterValue } from '@common/service/signature'
import { applicationVersion } from '@common/versions'
import { getClientName, getDeviceId, getDevicePlatform } from '../device'
import type { ClientEnvironment, PageState } from '../environment'

export function getPlatform(userAgent: string): 'mac' | 'windows' | 'web' {
  if (userAgent.includes('Mac OS X')) return 'mac'
  return userAgent.includes('Windows NT') ? 'windows' : 'web'
}

/**
 * The parameters with those that every request carries, signed. Made anew for each sending: the service
 * may refuse an old `timestamp`.
 */
export function prepareParams(
  environment: ClientEnvironment,
  parameters: Parameters,
  path: string,
  { forceWebPlatform = false } = {},
): Record<string, ParameterValue> {
  const prepared: Record<string, ParameterValue> = {
    // The service knows who "me" is from the token alone.
    ...(path === '/user/me' ? {} : parameters),
    timestamp: Math.floor(environment.clock.now() / 1000),
    api_key: 'kovra_web',
    app_version: applicationVersion,
    platform: forceWebPlatform ? 'web' : getPlatform(environment.userAgent),
    ...(environment.supportsWebp ? { webp: '1' } : {}),
    supports_video: 1,
  }
  delete prepared.sign
  return { ...prepared, sign: signParameters(prepared, environment.configuration.signingSecret) }
}

/** Which device asks, where its days begin, and in which language its user reads the answer. */
export function buildCommonHeaders(environment: ClientEnvironment, page: PageState): Record<string, string> {
  return {
    'Accept-Language': page.language(),
    platform: getDevicePlatform(environment),
    'device-model': getClientName(environment),
    'device-id': getDeviceId(environment),
    'time-zone': new Intl.DateTimeFormat().resolvedOptions().timeZone,
  }
}
