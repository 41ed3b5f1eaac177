/*
 * Opens the help page about downloads in English or, for other languages, the default.
 */
import { languageFor } from '@common/texts/define'
import { openHelpPage } from '@web/services'
import { useRootStore } from '@web/store'

export const openDownloadPage = (): void =>
  openHelpPage(languageFor(useRootStore().me?.language) === 'en' ? '/en/basic/download' : '/basic/app.html')
