import type { MenuItem, MenuRole } from '../platform/desktop'

const separator: MenuItem = { kind: 'separator' }

/** Parts the groups by lines. An empty group leaves none. */
export const grouped = (...groups: readonly (readonly MenuItem[])[]): readonly MenuItem[] =>
  groups
    .filter((group) => group.length > 0)
    .flatMap((group, index) => (index > 0 ? [separator, ...group] : group))

/** An item that the host acts on. */
export const action = (label: string, choose: () => void, accelerator?: string): MenuItem => ({
  label,
  choose,
  ...(accelerator && { accelerator }),
})

/** An item that the desktop or the focused page acts on. */
export const standard = (label: string, role: MenuRole, accelerator?: string): MenuItem => ({
  label,
  role,
  ...(accelerator && { accelerator }),
})

export const submenu = (label: string, items: readonly MenuItem[], role?: MenuRole): MenuItem => ({
  kind: 'submenu',
  label,
  items,
  ...(role && { role }),
})
