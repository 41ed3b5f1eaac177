import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { registerIconSet } from '@web/icons'
import { kit } from '@web/kit'
import App from './App.vue'
import { features } from './features'
import { choosePageLanguage, createTranslations } from './i18n'
import { createPageRouter } from './router/router'

const app = createApp(App)
app.use(createPinia())
app.use(createTranslations(choosePageLanguage(undefined, navigator.language)))
app.use(kit)
registerIconSet()
for (const feature of features) feature.start?.()
app.use(createPageRouter())
app.mount('#app')
