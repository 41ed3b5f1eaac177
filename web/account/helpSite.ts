/** Pages outside the client. Those of the help site exist only where one is set. */
import { environment, openHelpPage } from '@web/services'
import { useRootStore } from '@web/store'

export const openDownloadPage = (): void =>
  openHelpPage(useRootStore().me?.language === 'en' ? '/en/basic/download' : '/basic/app.html')

export function legalAddresses(): { terms: string; privacy: string } {
  const { helpSite, webAddress, serviceAddress } = environment.configuration
  const site = webAddress ?? serviceAddress
  return helpSite
    ? { terms: `${helpSite}/legal/`, privacy: `${helpSite}/privacy.html` }
    : { terms: `${site}/terms`, privacy: `${site}/privacy` }
}
