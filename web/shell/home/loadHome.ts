import { getUrlQuery } from '@web/services'
import { mainViewFor, viewsAt } from '../features'
import { loadView } from '../views'

/** Loads the home page with all that its first view shows, so that it appears at once and complete. */
export async function loadHome() {
  const mainView = mainViewFor(getUrlQuery(location.href).source ?? null)
  const views = [...viewsAt('home.sidebar'), ...viewsAt('home.header'), ...(mainView ? [mainView] : [])]
  const [page] = await Promise.all([import('./HomePage.vue'), Promise.allSettled(views.map(loadView))])
  return page
}
