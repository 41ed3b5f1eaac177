import type { Router } from 'vue-router'

let router: Router | undefined

export const usePageRouter = (started: Router): void => void (router = started)

/** The router of the page that is open, for plain code. Components take theirs from `useRouter()`. */
export function pageRouter(): Router {
  if (!router) throw new Error('The page has no router yet')
  return router
}
