import type { Plugin } from 'vue'
import { $alert, $confirm } from './message-box/confirmAndAlert'
import { setPageContext } from './pageContext'
import './styles/index.css'

declare module 'vue' {
  interface ComponentCustomProperties {
    $confirm: typeof $confirm
    $alert: typeof $alert
  }
}

/** `app.use(kit)`: gives the kit the page's texts and store, and every view `$confirm` and `$alert`. */
export const kit: Plugin = {
  install(app) {
    setPageContext(app._context)
    Object.assign(app.config.globalProperties, { $confirm, $alert })
  },
}
