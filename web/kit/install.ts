import type { Plugin } from 'vue'
import { showTooltips } from './controls/tooltips'
import { dialogService } from './dialog/dialogService'
import { protectFromRepeatedPresses } from './layers/repeatedPresses'
import { protectUnfocusedText } from './layers/unfocusedText'
import { $alert, $confirm } from './message-box/confirmAndAlert'
import { setPageContext } from './pageContext'
import './styles/index.css'
import { speakPageLanguage } from './widgetLanguage'

declare module 'vue' {
  interface ComponentCustomProperties {
    $confirm: typeof $confirm
    $alert: typeof $alert
    $dialog: typeof dialogService
  }
}

/** `app.use(kit)`: gives the kit the page's texts and store, and every view `$confirm`, `$alert` and `$dialog`. */
export const kit: Plugin = {
  install(app) {
    setPageContext(app._context)
    speakPageLanguage(app)
    protectUnfocusedText()
    protectFromRepeatedPresses()
    showTooltips()
    Object.assign(app.config.globalProperties, { $confirm, $alert, $dialog: dialogService })
  },
}
