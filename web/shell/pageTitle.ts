import type { RouteMeta, Router } from 'vue-router'

const NAME = 'kovra'

declare module 'vue-router' {
  interface RouteMeta {
    /** Only for who is signed in. */
    requireAuth?: boolean
    /** The page runs by itself, without the client around it. */
    standalone?: boolean
    /** Of the document; the client's name without it. */
    title?: string
    /** Under which a phone puts the page on its home screen. Null leaves that to the phone. */
    appleMobileWebAppTitle?: string | null
  }
}

function updatePageTitle({ title = NAME, appleMobileWebAppTitle = NAME }: RouteMeta): void {
  document.title = title
  const name = 'apple-mobile-web-app-title'
  document.querySelector(`meta[name="${name}"]`)?.remove()
  if (!appleMobileWebAppTitle) return
  const meta = Object.assign(document.createElement('meta'), { name, content: appleMobileWebAppTitle })
  document.head.append(meta)
}

export const followTitle = (router: Router): void => {
  router.afterEach((route) => updatePageTitle(route.meta))
}
