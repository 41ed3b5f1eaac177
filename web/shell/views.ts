/** Views that load when they are first needed, and are there at once from then on. */
import { markRaw, shallowReactive, type Component } from 'vue'
import { messageNotifier, withStyles } from '@web/kit'
import { eventBus } from '@web/services'
import type { LoadView } from './features'
import { translate } from './i18n'

const loaded = shallowReactive(new Map<LoadView, Component>())
const loading = new Map<LoadView, Promise<Component>>()

export function loadView(load: LoadView): Promise<Component> {
  const known = loading.get(load)
  if (known) return known
  const view = withStyles(load()).then(({ default: component }) => {
    loaded.set(load, markRaw(component))
    return component
  })
  loading.set(load, view)
  // The next one to need it tries again.
  view.catch(() => loading.delete(load))
  return view
}

const missing = new Set<LoadView>()

/** A browser that has lost its connection says so, and shows the view once it is back. */
function onMissing(load: LoadView, error: unknown): void {
  console.error('a view did not load', error)
  if (missing.has(load)) return
  missing.add(load)
  messageNotifier.showMessage(translate('services.networkError'), 'error')
  const tryAgain = () => {
    eventBus.off('online', tryAgain)
    missing.delete(load)
    viewOf(load)
  }
  eventBus.on('online', tryAgain)
}

/** The view, or nothing while it loads; what draws it is drawn again once it is there. */
export function viewOf(load: LoadView | undefined): Component | undefined {
  if (!load) return undefined
  if (!loaded.has(load)) loadView(load).catch((error: unknown) => onMissing(load, error))
  return loaded.get(load)
}
