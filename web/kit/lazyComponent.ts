import { type AsyncComponentLoader, type Component, defineAsyncComponent } from 'vue'

function isAnyLeftOut(links: Iterable<HTMLLinkElement>): boolean {
  const used = new Set<StyleSheet>(document.styleSheets)
  return [...links].some(({ sheet }) => sheet !== null && !used.has(sheet))
}

/**
 * WebKit leaves a style sheet that has arrived out of the page while any other one is still on its way. Whoever
 * draws a view that was just loaded waits for its looks here: `await withStyles(import('./View.vue'))`.
 */
export async function withStyles<Loaded>(loading: Promise<Loaded>): Promise<Loaded> {
  const loaded = await loading
  const links = document.getElementsByTagName('link')
  while (isAnyLeftOut(links)) await new Promise((resolve) => setTimeout(resolve, 5))
  return loaded
}

/** A component that loads when it is first drawn: `const Picker = lazyComponent(() => import('./Picker.vue'))`. */
export const lazyComponent = <View extends Component>(load: AsyncComponentLoader<View>) =>
  defineAsyncComponent(() => withStyles(load()))
