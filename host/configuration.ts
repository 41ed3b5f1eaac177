import { join } from 'node:path'
import { type PageConfiguration, readPageConfiguration } from '@common/pages/configuration'
import { version } from '../package.json'
import { userDataFolder } from '@common/userDataFolder'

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

/** Reads the settings that whoever starts the client may give it. */
export function readConfiguration(environment: NodeJS.ProcessEnv): HostConfiguration {
  return {
    version,
    userDataFolder: userDataFolder(environment),
    pagesFolder: join(import.meta.dirname, '..', 'web'),
    page: readPageConfiguration(environment.KOVRA_SERVICE ?? 'http://127.0.0.1:4610', environment),
    helpSite: environment.KOVRA_HELP_SITE ?? null,
    storeAddress: environment.KOVRA_STORE_PAGE ?? null,
  }
}
