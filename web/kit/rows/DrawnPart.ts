import { type FunctionalComponent, h } from 'vue'
import type { Drawn } from './listItem'

/** A part of a row: a text, or a component with its properties and a text inside. */
const DrawnPart: FunctionalComponent<{ part: string | Drawn }> = ({ part }) => {
  if (typeof part === 'string') return h('span', part)
  const { component, props, text } = part
  return h(component, props ?? {}, text === undefined ? undefined : () => text)
}
DrawnPart.props = ['part']

export default DrawnPart
