import type { Rectangle, Size, WindowState } from './desktop'

/** What the host may do to a window, as data: it travels to the program that draws the windows. */
export type WindowChange =
  | { kind: 'show'; takesFocus: boolean }
  | { kind: 'hide' }
  | { kind: 'focus' }
  | { kind: 'minimise' }
  | { kind: 'restore' }
  | { kind: 'maximise' }
  | { kind: 'full-screen'; isOn: boolean }
  | { kind: 'bounds'; bounds: Partial<Rectangle> }
  | { kind: 'minimum-size'; size: Size }
  | { kind: 'on-top'; isOn: boolean }
  | { kind: 'title'; title: string }
  | { kind: 'background'; colour: string }
  | { kind: 'zoom'; factor: number }
  | { kind: 'developer-tools' }
  | { kind: 'load'; address: string }
  | { kind: 'reload' }
  | { kind: 'end-page-if-deaf' }
  | { kind: 'history'; steps: 1 | -1 }
  | { kind: 'destroy' }

/** The state that a change leads to on a desktop that does as it is told. */
export function stateAfter(state: WindowState, change: WindowChange): WindowState {
  switch (change.kind) {
    case 'show':
      return {
        ...state,
        isVisible: true,
        isMinimised: false,
        isFocused: change.takesFocus || state.isFocused,
      }
    case 'hide':
      return { ...state, isVisible: false, isFocused: false }
    case 'focus':
      return { ...state, isVisible: true, isMinimised: false, isFocused: true }
    case 'minimise':
      return state.canMinimise ? { ...state, isMinimised: true, isFocused: false } : state
    case 'restore':
      return { ...state, isMinimised: false }
    case 'maximise':
      return { ...state, isMaximised: true }
    case 'full-screen':
      return { ...state, isFullScreen: change.isOn }
    case 'bounds':
      return { ...state, bounds: { ...state.bounds, ...change.bounds } }
    case 'on-top':
      return { ...state, isOnTop: change.isOn }
    default:
      return state
  }
}
