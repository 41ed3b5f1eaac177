import type { Plugin } from 'vue'
import { dialogService } from './dialog/dialogService'
import { leaveForeignFieldsAlone } from './layers/foreignFields'
import { protectFromRepeatedPresses } from './layers/repeatedPresses'
import { protectText } from './layers/protectedText'
import { withStyles } from './lazyComponent'
import { $alert, $confirm } from './message-box/confirmAndAlert'
import { setPageContext } from './pageContext'
import { restUnseenMotion } from './states/unseenMotion'
import './styles/index.css'
import { speakPageLanguage } from './widgetLanguage'

declare module 'vue' {
  interface ComponentCustomProperties {
    $confirm: typeof $confirm
    $alert: typeof $alert
    $dialog: typeof dialogService
  }
}

const SIGNS_OF_LIFE = ['pointerover', 'keyup']

/** Nobody needs a tooltip, or scrolls by keys, before the pointer has moved or a key was pressed. */
async function loadHelpers() {
  for (const sign of SIGNS_OF_LIFE) document.removeEventListener(sign, loadHelpers)
  const { beginToHelp } = await withStyles(import('./helpers'))
  beginToHelp()
}

/** `app.use(kit)`: gives the kit the page's texts and store, and every view `$confirm`, `$alert` and `$dialog`. */
export const kit: Plugin = {
  install(app) {
    setPageContext(app._context)
    speakPageLanguage(app)
    leaveForeignFieldsAlone()
    protectText()
    protectFromRepeatedPresses()
    for (const sign of SIGNS_OF_LIFE) document.addEventListener(sign, loadHelpers)
    restUnseenMotion()
    Object.assign(app.config.globalProperties, { $confirm, $alert, $dialog: dialogService })
  },
}
