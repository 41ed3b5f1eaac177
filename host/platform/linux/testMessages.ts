/** What a test may ask of the desktop program, beside what WebDriver does with its pages. */
import type { WindowRole } from '../../../common/host/windowRole'
import type { WindowState } from '../desktop'

export interface ShownWindow {
  id: number
  role: WindowRole | null
  title: string
  address: string | null
  state: WindowState
}

export interface ShownMessage {
  title: string
  message: string
  detail: string
  buttons: string[]
}

interface Asked<Payload, Answer> {
  payload: Payload
  answer: Answer
}

export type TestMessages = {
  windows: Asked<null, ShownWindow[]>
  /** The labels of a menu as the user sees it, one below the other; submenus are indented by a blank. */
  menu: Asked<{ window: number } | 'popup', string[]>
  /** Chooses an item by its label, as a click does. */
  'menu.choose': Asked<{ menu: { window: number } | 'popup'; label: string }, null>
  messages: Asked<null, ShownMessage[]>
  /** Presses a button of the message box in front, by its number. */
  'message.answer': Asked<number, null>
  /** Answers the next file dialog without showing it. */
  'files.answer': Asked<string[], null>
  /** Frees at once what the desktop program frees every now and then. */
  'garbage.collect': Asked<null, null>
  /** Ends the process of a page, as a crash does. */
  'page.crash': Asked<{ window: number }, null>
}
