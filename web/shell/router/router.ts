import { createRouter, createWebHashHistory, type RouteRecordRaw, type Router } from 'vue-router'
import { isSecondaryWindowUrl } from '@common/pages/windowRoutes'
import { authSession, eventTracker } from '@web/services'
import { useRootStore } from '@web/store'
import { features } from '../features'
import { hasPageBeenOpen, isPageLocked } from '../lock'
import { decideRoute } from './guard'
import { usePageRouter } from './pageRouter'
import { redirectAfterLogin } from './redirectAfterLogin'

/** All routes come from features; the shell's own are in `web/shell/feature.ts`. */
const routes: RouteRecordRaw[] = [
  { path: '/', redirect: (to) => ({ path: '/mine', query: to.query, hash: to.hash }) },
  ...features.flatMap((feature) => feature.routes ?? []),
]

const SIGN_IN = '/login'

/**
 * A session alone does not say whose it is, when it came with the address for instance. The local database
 * may still hold another user's memos: nothing of it is shown before the user is known.
 */
async function isSignedIn(): Promise<boolean> {
  const root = useRootStore()
  if (authSession.hasSession() && !root.me?.id) await root.getUser()
  return authSession.hasSession() && Boolean(root.me?.id)
}

export function createPageRouter(): Router {
  const router = createRouter({ history: createWebHashHistory(), routes })
  router.beforeEach((to) => {
    // What the lock covers stays where it is.
    if (!isPageLocked() || !hasPageBeenOpen()) return true
    if (to.meta.showsWhileLocked?.()) {
      // Without the cover all of it would show there: that page begins anew.
      history.replaceState(history.state, '', router.resolve(to).href)
      location.reload()
    }
    return false
  })
  router.beforeEach(async (to) => {
    // A small window must never turn into a second main page.
    const isLost = to.matched.length === 0 && to.path !== SIGN_IN && !isSecondaryWindowUrl(`#${to.path}`)
    if (isLost) return '/mine'
    // They count only where the page was loaded with them, and stay in no address.
    const { token, refresh_token, ...query } = to.query
    if (token !== undefined || refresh_token !== undefined)
      return { path: to.path, query, hash: to.hash, replace: true }
    const decision = decideRoute(to, await isSignedIn())
    if (decision.kind === 'enter') return true
    if (decision.kind === 'redirect') return decision.to
    redirectAfterLogin.write(decision.returnTo)
    return SIGN_IN
  })
  usePageRouter(router)
  router.afterEach((to) => void eventTracker.track('page_view', { source: to.path.slice(1) }))
  return router
}
