import { fieldSetter } from '../fieldSetter'
import type { RootState } from './state'

/** What the page shows at the moment. Nothing of it outlives the page. */
export function viewPart(state: RootState) {
  const set = fieldSetter(state)

  return {
    setIsMobile: set('is_mobile'),
    setIsOnLine: set('isOnLine'),
    setIsOpenMemo: set('isOpenMemo'),
    setFocused: set('focused'),
    setEditMemoSlug: set('editMemoSlug'),
  }
}
