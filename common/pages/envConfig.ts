import { applicationVersion } from '../versions'

/** What this build of the client is. Pages tell the host, which shows it. */
export const envConfig = {
  BUILD_MODE: 'production',
  /** Year, month, day, hour, minute, second. */
  APP_BUILD_TIME: '20261202113249',
  APP_VERSION: applicationVersion,
  BASE_URL: 'kovra://./',
  IS_DESKTOP_BUILD: true,
} as const
