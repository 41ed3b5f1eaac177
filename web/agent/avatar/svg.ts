type Attributes = Readonly<Record<string, string | number | null>>

export function svgElement<Name extends keyof SVGElementTagNameMap>(
  name: Name,
  attributes: Attributes = {},
  parent?: Element,
): SVGElementTagNameMap[Name] {
  const element = document.createElementNS('http://www.w3.org/2000/svg', name)
  write(element, attributes)
  parent?.append(element)
  return element
}

const written = new WeakMap<Element, Record<string, Attributes[string]>>()

/** Touches the page only for what differs from the last time. Null removes an attribute. */
export function write(element: Element, attributes: Attributes): void {
  let last = written.get(element)
  if (!last) written.set(element, (last = {}))
  for (const name in attributes) {
    const value = attributes[name] ?? null
    if ((last[name] ?? null) === value) continue
    last[name] = value
    if (value === null) element.removeAttribute(name)
    else element.setAttribute(name, String(value))
  }
}
