/** What the kit does for whoever moves the pointer or presses keys: no page needs it before. */
import { showTooltips } from './controls/tooltips'
import { completeNativeDrags } from './pointer/nativeDrags'
import { answerScrollKeys } from './scrolling/scrollKeys'

export function beginToHelp(): void {
  showTooltips()
  answerScrollKeys()
  completeNativeDrags()
}
