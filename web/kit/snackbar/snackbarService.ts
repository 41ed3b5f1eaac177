/**
 * The snackbar: a short message near the lower edge of the window, one at a time.
 *
 *     const { show, success, error } = useSnackbar()
 *     success(t('memo.copied'))
 *     show({ message: t('memo.deleted'), buttonText: t('common.undo'), onButtonClick: undo })
 *
 * It works from components and from plain code. A new snackbar sends the current one away and comes when
 * that has left: empty -> on screen -> (another one is shown) waiting -> on screen. Leaving is reported by
 * `SnackbarProvider`, which draws the state. A window in the background may never report it, so a wait
 * also ends by a timer, and when the window comes back.
 */
import { shallowReactive } from 'vue'
import { openLink } from '@web/services/page/platform'
import { zIndexAbovePopups } from '../layers/layerManager'
import { onSurfaceOpened } from '../layers/surfaceStack'

export type SnackbarType = 'info' | 'success' | 'error' | 'warning'

export interface SnackbarOptions {
  message: string
  /** A second, short text at the right end. */
  rightText?: string
  type?: SnackbarType
  /** Milliseconds on screen; 0 keeps it until it is hidden. */
  duration?: number | null
  closable?: boolean | null
  /** Without a button, the first web link in the message, written [label](address), becomes one. */
  buttonText?: string
  onButtonClick?: () => void
  /** It left the screen, whatever the reason. */
  onClose?: () => void
  onShow?: () => void
}

export interface SnackbarMessage extends SnackbarOptions {
  id: string
  rightText: string
  type: SnackbarType
  duration: number
  closable: boolean
  zIndex: number
}

const DEFAULT_DURATION_MS = 3000
const CONTAINER_Z_INDEX = 9999
const FIRST_SNACKBAR_Z_INDEX = 10_000
/** A leave that was not reported by then is taken as done. */
const LEAVE_LIMIT_MS = 450
/** Past this, a window that comes back need not wait for its timers. */
const STALLED_AFTER_MS = 700
const PAUSE_AFTER_LEAVE_MS = 50

const WEB_LINK = /\[([^[\]]*)\]\((https?:\/\/[^()\s]*)\)/gi
const TRAILING_MARKS = /(?<![\s,.;:!?，。；：！？、])[\s,.;:!?，。；：！？、]+$/

/** Takes the first web link out of the message and makes it the button. */
function linkAsButton(options: SnackbarOptions): SnackbarOptions {
  const [link] = String(options.message ?? '').matchAll(WEB_LINK)
  if (options.buttonText || !link) return options
  const [text, label, address = ''] = link
  const message = options.message.replace(text, '').replace(WEB_LINK, '$1').replace(TRAILING_MARKS, '')
  return { ...options, message, buttonText: label, onButtonClick: () => openLink(address) }
}

const state = shallowReactive({
  snackbars: [] as SnackbarMessage[],
  pendingSnackbar: null as SnackbarMessage | null,
  containerZIndex: CONTAINER_Z_INDEX,
})

type Timer = ReturnType<typeof setTimeout>

let count = 0
let hideTimer: Timer | undefined
/** While one snackbar leaves and the next waits, until that one is on screen. */
let wait: { since: number; hasLeft: boolean; timer: Timer } | null = null
let isListening = false

/** Keeps the snackbar above everything that is open. */
function raiseContainer() {
  state.containerZIndex = Math.max(state.containerZIndex, zIndexAbovePopups() + 1)
}

function startHideTimer({ id, duration }: SnackbarMessage) {
  clearTimeout(hideTimer)
  if (duration > 0) hideTimer = setTimeout(() => hide(id), duration)
}

function display(snackbar: SnackbarMessage) {
  state.snackbars = [snackbar]
  startHideTimer(snackbar)
  snackbar.onShow?.()
}

function takeFromScreen() {
  const [current] = state.snackbars
  clearTimeout(hideTimer)
  state.snackbars = []
  current?.onClose?.()
}

function oldOneHasLeft() {
  if (!wait || wait.hasLeft) return
  clearTimeout(wait.timer)
  wait.hasLeft = true
  wait.timer = setTimeout(() => {
    wait = null
    const next = state.pendingSnackbar
    state.pendingSnackbar = null
    if (next) display(next)
  }, PAUSE_AFTER_LEAVE_MS)
}

function listenOnce() {
  if (isListening) return
  isListening = true
  const endStalledWait = () => {
    if (wait && Date.now() - wait.since >= STALLED_AFTER_MS) oldOneHasLeft()
  }
  window.addEventListener('focus', endStalledWait)
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) endStalledWait()
  })
  onSurfaceOpened(() => {
    if (state.snackbars.length > 0) raiseContainer()
  })
}

/** Shows a text, or a message with its options. Answers the id for `update` and `hide`. */
function show(textOrOptions: string | SnackbarOptions): string {
  listenOnce()
  raiseContainer()
  const options = linkAsButton(typeof textOrOptions === 'string' ? { message: textOrOptions } : textOrOptions)
  count += 1
  const snackbar: SnackbarMessage = {
    ...options,
    id: `snackbar-${count}`,
    message: options.message ?? '',
    rightText: options.rightText ?? '',
    type: options.type ?? 'info',
    duration: options.duration ?? DEFAULT_DURATION_MS,
    closable: options.closable ?? false,
    zIndex: FIRST_SNACKBAR_Z_INDEX + count,
  }
  if (state.snackbars.length === 0 && !wait) {
    display(snackbar)
    return snackbar.id
  }
  state.pendingSnackbar = snackbar
  if (!wait?.hasLeft) {
    clearTimeout(wait?.timer)
    wait = { since: Date.now(), hasLeft: false, timer: setTimeout(oldOneHasLeft, LEAVE_LIMIT_MS) }
    takeFromScreen()
  }
  return snackbar.id
}

/** Changes a snackbar that is on screen or waiting; false when there is none with this id. */
function update(id: string, changes: Partial<SnackbarOptions> = {}): boolean {
  const changed = (snackbar: SnackbarMessage) => ({ ...snackbar, ...changes }) as SnackbarMessage
  const [current] = state.snackbars
  if (current?.id === id) state.snackbars = [changed(current)]
  else if (state.pendingSnackbar?.id === id) state.pendingSnackbar = changed(state.pendingSnackbar)
  else return false
  return true
}

function hide(id: string) {
  const waiting = state.pendingSnackbar
  if (waiting?.id === id) {
    state.pendingSnackbar = null
    waiting.onClose?.()
  }
  if (state.snackbars[0]?.id === id) takeFromScreen()
}

function hideAll() {
  clearTimeout(wait?.timer)
  wait = null
  state.pendingSnackbar = null
  takeFromScreen()
}

const showAs =
  (type: SnackbarType) =>
  (message: string, options: Omit<SnackbarOptions, 'message' | 'type'> = {}) =>
    show({ ...options, message, type })

export const snackbarService = {
  show,
  update,
  hide,
  hideAll,
  success: showAs('success'),
  error: showAs('error'),
  warning: showAs('warning'),
  info: showAs('info'),
}

export const useSnackbar = () => snackbarService

/** What `SnackbarProvider` draws, and how it reports. */
export const snackbarProviderState = {
  snackbars: state,
  hideSnackbar: hide,
  /** It stays for as long as the focus is in it. */
  onFocus: () => clearTimeout(hideTimer),
  onBlur: () => state.snackbars.forEach(startHideTimer),
  onAnimationComplete(phase: 'enter' | 'leave') {
    if (phase === 'leave') oldOneHasLeft()
  },
}
