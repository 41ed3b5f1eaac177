import { openHelpPage } from '@web/services'
import { useRootStore } from '@web/store'

export const openDownloadPage = (): void =>
  openHelpPage(useRootStore().me?.language === 'en' ? '/en/basic/download' : '/basic/app.html')
