/** The page that shows every piece of the kit to developers. It is not shipped: `npx vite` serves it as /samples.html. */
import { createApp } from 'vue'
import { registerIconSet } from '@web/icons'
import { kit } from '../index'
import SamplesPage from './SamplesPage.vue'

const wish = new URLSearchParams(location.search)
document.documentElement.dataset.theme = wish.get('theme') ?? 'light'

await registerIconSet()
createApp(SamplesPage).use(kit).mount('#app')
