/** What this build of the client is. Pages show it and compare it with the latest release; the host keeps it. */
export const envConfig = {
  BUILD_MODE: 'production',
  /** Year, month, day, hour, minute, second. */
  APP_BUILD_TIME: '20261202113249',
  APP_VERSION: '5.26.121',
  BASE_URL: 'kovra://./',
  IS_DESKTOP_BUILD: true,
} as const
