/** Pages of the help site. They exist only where one is set: ask before you draw what leads there. */
import { environment } from '../pageServices'
import { openLink } from './platform'

export const hasHelpSite = (): boolean => Boolean(environment.configuration.helpSite)

export const openHelpPage = (path: string): void => openLink(`${environment.configuration.helpSite}${path}`)

/** The page with the clients to download, at one of its sections. */
export const openAppHelpPage = (section?: 'mac' | 'windows' | 'iphone-ipad'): void =>
  openHelpPage(`/basic/app.html${section ? `#${section}` : ''}`)

/** Without a help site the service shows them itself. It is told the language, which may not be that of the browser. */
export function legalAddresses(language: string): { terms: string; privacy: string } {
  const { helpSite, webAddress, serviceAddress } = environment.configuration
  const site = webAddress ?? serviceAddress
  return helpSite
    ? { terms: `${helpSite}/legal/`, privacy: `${helpSite}/privacy.html` }
    : { terms: `${site}/terms?language=${language}`, privacy: `${site}/privacy?language=${language}` }
}

/** An address at another company. They change without us, so they are settings. */
export const outsideAddress = (name: string): string | undefined =>
  environment.configuration.outsideAddresses?.[name]
