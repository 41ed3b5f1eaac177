/** Views that load when they are first needed, and are there at once from then on. */
import { markRaw, shallowReactive, type Component } from 'vue'
import { withStyles } from '@web/kit'
import type { LoadView } from './features'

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

/** The view, or nothing while it loads; what draws it is drawn again once it is there. */
export function viewOf(load: LoadView | undefined): Component | undefined {
  if (!load) return undefined
  if (!loaded.has(load)) loadView(load).catch((error: unknown) => console.error('a view did not load', error))
  return loaded.get(load)
}
