import { focusVisibly } from '../keyboard'

const ITEM = '[role^="menuitem"]:not([aria-disabled="true"])'
const LIST = '[data-menu-list], .base-menu'

/** The rows of the list that a row stands in, without those of submenus. */
function rowsAround(element: Element) {
  const list = element.closest(LIST)
  return [...(list?.querySelectorAll<HTMLElement>(ITEM) ?? [])].filter((row) => row.closest(LIST) === list)
}

/** Moves through the rows of an open menu with the arrow keys, Home and End. Tab leaves the menu. */
export function moveInMenu(event: KeyboardEvent, close: () => void) {
  const target = event.target as HTMLElement
  // Other content, a field to filter the rows for instance, keeps its keys.
  if (!target.matches('[role^="menuitem"], .base-menu')) return
  const rows = rowsAround(target)
  const from = rows.indexOf(target)
  const next = {
    ArrowDown: rows[from + 1] ?? rows[0],
    ArrowUp: rows[from < 0 ? rows.length - 1 : from - 1] ?? rows.at(-1),
    Home: rows[0],
    End: rows.at(-1),
  }[event.key]
  if (next) {
    event.preventDefault()
    focusVisibly(next)
  } else if (event.key === 'Tab' && rows.length > 0) {
    event.preventDefault()
    close()
  }
}
