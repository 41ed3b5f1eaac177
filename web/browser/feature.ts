/** What the pages offer in a browser, in WeChat and in the phone app. The desktop client loads none of it. */
import type { RouteLocationNormalized } from 'vue-router'
import { environment, host } from '@web/services'
import { defineFeature } from '@web/shell/features'

const isBrowser = () => host.kind === 'browser'
/**
 * location.host includes the port, so a local page counts only on port 8080.
 */
const isStageHost = () =>
  isBrowser() && [environment.configuration.stageHost, 'localhost:8080'].includes(location.host)

/**
 * The component renders nothing, because the guard does the work: in a browser it passes on the
 * answer of leadOut, elsewhere it leads to '/mine' without loading the redirects.
 */
const leadingOut = (path: string, name: string) => ({
  path,
  name,
  meta: { standalone: true },
  component: { render: () => null },
  beforeEnter: async (to: RouteLocationNormalized) =>
    isBrowser() ? (await import('./redirects')).leadOut(to) : '/mine',
})

export default defineFeature({
  routes: [leadingOut('/razu', 'razu'), leadingOut('/desktop/:platform', 'desktop_download')],
  places: {
    'home.top': { load: () => import('./TestAnnouncement.vue'), isWanted: isStageHost },
    'home.overlay': { load: () => import('./BrowserOffers.vue'), isWanted: isBrowser },
    'memo.end': { load: () => import('./BrowserOffers.vue'), isWanted: isBrowser },
  },
  start() {
    if (!isBrowser()) return
    // The whole address is tested, so a parameter behind the hash counts too. The name has to
    // follow ? or & directly: '&source=' matches, '?resource=' does not.
    if (/[?&](dialog|source)=/.test(location.href))
      void import('./sheetPopup').then((popup) => popup.followSheetPopup())
    if (/firefox/i.test(navigator.userAgent))
      void import('./firefoxHint').then((hint) => hint.explainRefusedDatabase())
  },
})
