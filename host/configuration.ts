import { join } from 'node:path'
import { LOCAL_SIGNING_SECRET, type PageConfiguration, supportSettings } from '@common/pages/configuration'
import { version } from '../package.json'
import { defaultUserDataFolder } from '@common/userDataFolder'

export interface HostConfiguration {
  version: string
  userDataFolder: string
  /** The built pages, and the pictures that the host itself shows. */
  pagesFolder: string
  page: PageConfiguration
  /** The help site. Menus and boxes don't speak of it while there is none. */
  helpSite: string | null
  /** The page of the client in the store of macOS. Only the build for that store has one. */
  storeAddress: string | null
}

/** How to sync with a service that has more than this client to serve. */
const CLOUD_MANNERS = { syncSpacing: { v1: 500, v2: 100 }, pullOverlapSeconds: 10 }

/** Reads the settings that whoever starts the client may give it. */
export function readConfiguration(environment: NodeJS.ProcessEnv): HostConfiguration {
  const service = environment.KOVRA_SERVICE ?? 'http://127.0.0.1:4610'
  const isLocal = service.startsWith('http://127.0.0.1:')
  return {
    version,
    userDataFolder: environment.KOVRA_DATA || defaultUserDataFolder(),
    pagesFolder: join(import.meta.dirname, '..', 'web'),
    page: {
      serviceAddress: service,
      signingSecret: environment.KOVRA_SIGNING_SECRET ?? LOCAL_SIGNING_SECRET,
      ...(isLocal ? { syncSpacing: { v1: 0, v2: 0 } } : CLOUD_MANNERS),
      helpSite: environment.KOVRA_HELP_SITE,
      support: supportSettings(environment),
      outsideAddresses: Object.fromEntries(new URLSearchParams(environment.KOVRA_OUTSIDE_ADDRESSES)),
      appleClientId: environment.KOVRA_APPLE_CLIENT_ID,
    },
    helpSite: environment.KOVRA_HELP_SITE ?? null,
    storeAddress: environment.KOVRA_STORE_PAGE ?? null,
  }
}
