/** How large a pinned window opens, and where. */
import { isNumber, isRecord } from '@common/checks'
import type { PinRequest } from '@common/host/windowMessages'
import type { HostBasics } from '../../basics'
import type { Rectangle, Size } from '../../platform/desktop'
import { centreOnPrimary, clampToWorkArea, primaryOf } from '../placement'

export const SMALLEST: Size = { width: 380, height: 210 }
export const SIZE_KEY = 'pinWindowState'
const TALLEST_SHARE = 0.6
/** Windows that have no card to open over stand so far right of and below each other. */
const CASCADE_STEP = 50

type Needs = Pick<HostBasics, 'desktop' | 'store'>

const within = (value: number, least: number, most: number): number =>
  Math.min(Math.max(Math.round(value), least), most)

/** The size that the user last gave any pinned window. */
export function rememberedSize({ desktop, store }: Needs): Size | null {
  const stored = store.get(SIZE_KEY)
  if (!isRecord(stored) || !isNumber(stored.width) || !isNumber(stored.height)) return null
  const { workArea } = primaryOf(desktop.displays())
  return {
    width: within(stored.width, SMALLEST.width, workArea.width),
    height: within(stored.height, SMALLEST.height, workArea.height),
  }
}

/** Of a window for a memo of that height. */
export const windowHeight = ({ desktop }: Needs, memoHeight = 0): number =>
  within(memoHeight, SMALLEST.height, Math.floor(TALLEST_SHARE * primaryOf(desktop.displays()).bounds.height))

export function initialBounds(needs: Needs, { height, anchor }: PinRequest, openCount: number): Rectangle {
  const size = rememberedSize(needs) ?? { width: SMALLEST.width, height: windowHeight(needs, height) }
  const centre = centreOnPrimary(needs.desktop, size)
  const { x, y } = anchor ?? {
    x: centre.x + CASCADE_STEP * openCount,
    y: centre.y + CASCADE_STEP * openCount,
  }
  return clampToWorkArea(needs.desktop, { x, y, ...size })
}
