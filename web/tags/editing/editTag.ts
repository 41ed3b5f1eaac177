import { shallowRef } from 'vue'

/** The tag whose name and icon are being edited, and where in the window the panel opens. */
export const editedTag = shallowRef<{ path: string; place: DOMRect } | null>(null)

/** Opens the panel that changes a tag's name and icon, beside the given place. */
export function editTag(path: string, place: DOMRect): void {
  editedTag.value = { path, place }
}
