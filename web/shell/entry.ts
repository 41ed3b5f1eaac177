import { createApp } from 'vue'
import '@web/kit/styles/tokens.css'
import App from './App.vue'

createApp(App).mount('#app')
