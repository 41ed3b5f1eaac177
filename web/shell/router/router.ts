import { createRouter, createWebHashHistory, type RouteRecordRaw, type Router } from 'vue-router'
import { authSession } from '@web/services'
import { mergeQuery } from '@web/services/address/query'
import { storedValue, asText } from '@web/store'
import { features } from '../features'
import { decideRoute, REDIRECT_AFTER_LOGIN_KEY } from './guard'

/** All routes come from features; the shell's own are in `web/shell/feature.ts`. */
const routes: RouteRecordRaw[] = [
  { path: '/', redirect: (to) => ({ path: '/mine', query: to.query, hash: to.hash }) },
  ...features.flatMap((feature) => feature.routes ?? []),
]

const redirectAfterLogin = storedValue(REDIRECT_AFTER_LOGIN_KEY, asText())

export function createPageRouter(): Router {
  const router = createRouter({ history: createWebHashHistory(), routes })
  router.beforeEach((to) => {
    const decision = decideRoute(to, {
      isSignedIn: authSession.hasSession(),
      bringsToken: Boolean(mergeQuery(location.href, to.query).token),
    })
    if (decision.kind === 'enter') return true
    if (decision.kind === 'redirect') return decision.to
    redirectAfterLogin.write(decision.returnTo)
    return '/login'
  })
  return router
}
