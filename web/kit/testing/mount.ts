import { type Component, createApp, h, nextTick, shallowReactive, type Slots } from 'vue'

const apps = new Set<{ unmount(): void }>()

/** Takes everything away that a test has drawn. */
export function cleanPage() {
  for (const app of apps) app.unmount()
  apps.clear()
  document.body.innerHTML = ''
}

/**
 * Draws a component for a test, and keeps what it emits: `{ close: [[]], 'update:show': [[false]] }`.
 * Changing `props` draws it anew.
 */
export async function mount<Props extends Record<string, unknown>>(
  component: Component,
  initial: Props,
  slots: Record<string, (values: never) => unknown> = {},
) {
  const props = shallowReactive<Record<string, unknown>>({ ...initial })
  const emitted: Record<string, unknown[][]> = {}
  const listeners = Object.fromEntries(
    ((component as { emits?: string[] }).emits ?? []).map((event) => [
      `on${event[0]?.toUpperCase()}${event.slice(1)}`,
      (...values: unknown[]) => (emitted[event] ??= []).push(values),
    ]),
  )
  const place = document.body.appendChild(document.createElement('div'))
  const app = createApp({ render: () => h(component, { ...listeners, ...props }, slots as unknown as Slots) })
  app.mount(place)
  apps.add(app)
  const unmount = () => {
    apps.delete(app)
    app.unmount()
  }
  await nextTick()
  return {
    place,
    props: props as Partial<Props> & Record<string, unknown>,
    emitted,
    unmount,
  }
}

export const press = async (key: string, target: Element = document.body) => {
  target.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  await settle()
}

/** Lets answers arrive and the page be drawn. */
export async function settle() {
  for (let step = 0; step < 4; step++) await nextTick()
}
