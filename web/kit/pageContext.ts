import {
  type AppContext,
  type Component,
  h,
  type InjectionKey,
  provide,
  render,
  shallowReactive,
  type Slots,
} from 'vue'

let page: AppContext | null = null

export const pageContext = () => page
export const setPageContext = (context: AppContext) => void (page = context)

/** True below `mountOnBody`: a surface there need not move to the end of the page, and goes with its place. */
export const standsOnBody: InjectionKey<boolean> = Symbol('stands on the body')

export interface BodyComponent<Props> {
  /** Changing a property draws the component anew. */
  props: Props
  element: HTMLElement
  remove(): void
}

/**
 * Draws a component at the end of the page's body, outside every view, for questions that plain code
 * asks. It has the page's texts, store and global components.
 */
export function mountOnBody<Props extends object>(
  component: Component,
  initial: Props,
  slots?: Partial<Slots>,
): BodyComponent<Props> {
  const props = shallowReactive({ ...initial })
  const element = document.createElement('div')
  const node = h({
    setup() {
      provide(standsOnBody, true)
      return () => h(component, props, slots)
    },
  })
  node.appContext = page
  document.body.append(element)
  render(node, element)
  return {
    props,
    element,
    remove() {
      render(null, element)
      element.remove()
    },
  }
}
