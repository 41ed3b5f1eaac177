import { defineFeature } from '@web/shell/features'
import { eventTracker } from '@web/services'
import { openSheet } from '@web/shell/sheets'
import { useRootStore } from '@web/store'

/** On a narrower page the settings open with their list of tabs. */
const WIDE_PAGE_PX = 800

function openSettings() {
  eventTracker.track('user_menu_account')
  const isNarrow = useRootStore().is_mobile || window.innerWidth < WIDE_PAGE_PX
  openSheet('settings', { initialTab: isNarrow ? '' : 'account' })
}

export default defineFeature({
  routes: [
    {
      path: '/login',
      name: 'login',
      component: () => import('./signIn/LoginPage.vue'),
      meta: { title: '登录 - kovra' },
    },
    { path: '/register', name: 'register', component: () => import('./registration/Register.vue') },
    {
      path: '/forgetpassword',
      name: 'forget',
      component: () => import('./passwordReset/ForgetPassword.vue'),
    },
  ],
  sheets: { settings: { load: () => import('./settings/SettingsSheet.vue'), staysOpen: true } },
  menuEntries: {
    user: [
      {
        text: 'components.sheetPages.settings.title',
        icon: 'setting',
        group: 'first',
        subtitle: () => useRootStore().me?.email,
        run: openSettings,
      },
    ],
  },
})
