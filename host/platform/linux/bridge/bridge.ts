/**
 * Runs before each page of the client, in a script world of its own: the page, and whatever else runs
 * in it, can neither see the road to the host nor take it. All they have are the events below, and the
 * host checks what comes through.
 */
import {
  FROM_BRIDGE,
  TO_BRIDGE,
  type FromBridge,
  type GivenFile,
  type ToBridge,
} from '../../../../common/host/pageMessages'
import { applySharedPatch } from '../../../../common/host/sharedState'
import type { BridgeSetup } from '../bridgeSetup'
import { blinkCaret } from './caret'
import { keepComposedWord } from './composedWord'

interface ReplyingHandler {
  postMessage(text: string): Promise<string>
}

declare global {
  interface Window {
    webkit: { messageHandlers: { host: ReplyingHandler; desktop: ReplyingHandler } }
  }
  /** Put in front of this script by the desktop program. */
  var kovraSetup: BridgeSetup
  /** Called by the desktop program, in this script world. */
  var kovraReceive: (message: Extract<FromBridge, { kind: 'shared' | 'push' }>) => void
  /** How many keys the page has heard, pressed or let go. By this the desktop program knows when none waits any more. */
  var kovraKeys: number
}

const { host, desktop } = window.webkit.messageHandlers
const { windowId, shared, caret } = globalThis.kovraSetup

const tellPage = (message: FromBridge) =>
  document.dispatchEvent(new CustomEvent(FROM_BRIDGE, { detail: JSON.stringify(message) }))

globalThis.kovraReceive = (message) => {
  if (message.kind === 'shared') applySharedPatch(shared, message.patch)
  tellPage(message)
}

function answerWith(question: number, answer: Promise<unknown>): void {
  answer.then(
    (value) => tellPage({ kind: 'answer', question, value }),
    (error: Error) => tellPage({ kind: 'failure', question, message: error.message }),
  )
}

/** Calls the desktop program itself, which does what only it can: drag the window, read dropped files. */
const askDesktop = async (name: 'drag-window' | 'dropped' | 'pasted') =>
  JSON.parse(await desktop.postMessage(name)) as unknown

let givenFiles: Promise<GivenFile[]> = Promise.resolve([])

document.addEventListener(TO_BRIDGE, (event) => {
  const message = JSON.parse((event as CustomEvent<string>).detail) as ToBridge
  switch (message.kind) {
    case 'hello':
      return void tellPage({ kind: 'hello', windowId, shared })
    case 'send':
      return void host.postMessage(JSON.stringify({ channel: message.channel, payload: message.payload }))
    case 'request': {
      const { question, channel, payload } = message
      const answer = host.postMessage(JSON.stringify({ channel, payload, isRequest: true }))
      return answerWith(
        question,
        answer.then((text) => JSON.parse(text) as unknown),
      )
    }
    case 'files':
      return answerWith(message.question, givenFiles)
  }
})

// Only the user can make a trusted event, so no script can fetch files or the clipboard by itself.
// These listeners stand on the window and were there first: the page's own hear of the event later.
for (const [type, name] of [
  ['drop', 'dropped'],
  ['paste', 'pasted'],
] as const)
  window.addEventListener(
    type,
    (event) => {
      if (event.isTrusted) givenFiles = askDesktop(name) as Promise<GivenFile[]>
    },
    true,
  )

// WebKitGTK knows no style that makes an area move the window.
window.addEventListener('mousedown', (event) => {
  const target = event.target as Element
  const isHandle = target.closest?.('[data-window-handle]') && !target.closest('a, button, input, textarea')
  if (!event.isTrusted || event.button !== 0 || !isHandle) return
  void askDesktop('drag-window')
  // The page doesn't hear the button's release: it would select text, which the next letter replaces.
  event.preventDefault()
})

// Asking for an encoder before the media library has started ends the page's process; this starts it. It holds the
// page up, the first time for a second and more, so it must not wait until somebody types or drops something.
window.addEventListener('load', () => document.createElement('video').canPlayType('video/mp4'), {
  once: true,
})

globalThis.kovraKeys = 0
for (const name of ['keydown', 'keyup'] as const)
  window.addEventListener(name, () => globalThis.kovraKeys++, true)

keepComposedWord()
if (caret) blinkCaret(caret)
