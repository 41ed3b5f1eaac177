import type { RouteLocationNormalized, RouteLocationRaw } from 'vue-router'

export type GuardDecision =
  { kind: 'enter' } | { kind: 'redirect'; to: RouteLocationRaw } | { kind: 'sign-in'; returnTo: string }

/** Says whether a route may be shown. */
export function decideRoute(
  route: Pick<RouteLocationNormalized, 'name' | 'meta' | 'fullPath'>,
  isSignedIn: boolean,
): GuardDecision {
  if (isSignedIn && (route.name === 'login' || route.name === 'register'))
    return { kind: 'redirect', to: { name: 'mine' } }
  if (isSignedIn || !route.meta.requireAuth) return { kind: 'enter' }
  return { kind: 'sign-in', returnTo: route.fullPath }
}
