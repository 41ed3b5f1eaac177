import { applicationVersion } from '../versions'

/** What this build of the client is. Pages tell the host, which shows it. */
export const envConfig = {
  BUILD_MODE: 'production',
  /** Year, month, day, hour, minute, second, in UTC. The build fills it in. */
  APP_BUILD_TIME: String(import.meta.env.BUILD_TIME ?? ''),
  APP_VERSION: applicationVersion,
  BASE_URL: 'kovra://./',
  IS_DESKTOP_BUILD: true,
} as const
