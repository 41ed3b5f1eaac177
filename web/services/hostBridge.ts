/**
 * The page's end of the road to the host. In a window of the client it speaks with the bridge script,
 * which answers the first question before the call has returned; where nobody answers, the page runs in
 * a browser.
 *
 * Between two windows of the client all that the web offers works as between two tabs, also when each
 * has a process of its own: named locks (freed when their holder dies), BroadcastChannel, storage
 * events, and one indexed database. So windows need the host only for what is the host's.
 */
import type { HostBridge, HostPushes } from '@common/host/messages'
import {
  FROM_BRIDGE,
  TO_BRIDGE,
  type FromBridge,
  type GivenFile,
  type ToBridge,
} from '@common/host/pageMessages'
import { applySharedPatch, initialSharedState } from '@common/host/sharedState'
import { listenToConsole } from './pageConsole'

type Hello = Extract<FromBridge, { kind: 'hello' }>

const tellBridge = (message: ToBridge) =>
  document.dispatchEvent(new CustomEvent(TO_BRIDGE, { detail: JSON.stringify(message) }))

/** Finds out where the page runs. Call it once, at the start of the page. */
export function openHostBridge(): HostBridge {
  let hello: Hello | null = null
  const greet = (event: Event) => {
    hello = JSON.parse((event as CustomEvent<string>).detail) as Hello
  }
  document.addEventListener(FROM_BRIDGE, greet)
  tellBridge({ kind: 'hello' })
  document.removeEventListener(FROM_BRIDGE, greet)
  return hello ? desktopBridge(hello) : browserBridge()
}

function desktopBridge({ windowId, shared }: Hello): HostBridge {
  const listeners = new PushListeners()
  const waiting = new Map<number, { resolve: (value: never) => void; reject: (error: Error) => void }>()
  let lastQuestion = 0

  document.addEventListener(FROM_BRIDGE, (event) => {
    const message = JSON.parse((event as CustomEvent<string>).detail) as FromBridge
    switch (message.kind) {
      case 'shared':
        return applySharedPatch(shared, message.patch)
      case 'push':
        return listeners.tell(message.channel, message.message)
      case 'answer':
        waiting.get(message.question)?.resolve(message.value as never)
        break
      case 'failure':
        waiting.get(message.question)?.reject(new Error(message.message))
        break
      case 'hello':
        return
    }
    waiting.delete(message.question)
  })

  const ask = <Answer>(message: (question: number) => ToBridge) =>
    new Promise<Answer>((resolve, reject) => {
      const question = ++lastQuestion
      waiting.set(question, { resolve, reject })
      tellBridge(message(question))
    })

  const bridge: HostBridge = {
    kind: 'desktop',
    windowId,
    shared,
    send: (channel, ...[payload]) => tellBridge({ kind: 'send', channel, payload }),
    request: (channel, ...[payload]) => ask((question) => ({ kind: 'request', question, channel, payload })),
    listen: (channel, listener) => listeners.add(channel, listener),
    async filesOf() {
      const given = await ask<GivenFile[]>((question) => ({ kind: 'files', question }))
      return given.length ? readGivenFiles(given) : []
    },
  }
  mirrorConsole(bridge)
  return bridge
}

async function readGivenFiles(given: GivenFile[]): Promise<File[]> {
  const { default: GivenFileReader } = await import('./givenFileReader?worker&inline')
  const worker = new GivenFileReader()
  return new Promise<File[]>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<File[] | string>) =>
      typeof data === 'string' ? reject(new Error(data)) : resolve(data)
    worker.onerror = reject
    worker.postMessage(given)
  }).finally(() => worker.terminate())
}

/** A page in a browser has no host: what would reach it ends here, and questions fail. */
function browserBridge(): HostBridge {
  return {
    kind: 'browser',
    windowId: 0,
    shared: initialSharedState('linux'),
    send(channel, ...[payload]) {
      if (channel === 'openUrl') window.open(String(payload), '_blank', 'noopener')
      if (channel === 'reload') window.location.reload()
    },
    request: (async (channel: string) => {
      if (channel === 'get-network-status') return navigator.onLine
      throw new Error(`"${channel}" needs the desktop client`)
    }) as HostBridge['request'],
    listen: () => () => undefined,
    async filesOf(event) {
      const data = 'dataTransfer' in event ? event.dataTransfer : event.clipboardData
      return [...(data?.files ?? [])]
    },
  }
}

class PushListeners {
  private readonly byChannel = new Map<string, Set<(message: never) => void>>()

  add<Name extends keyof HostPushes>(channel: Name, listener: (message: HostPushes[Name]) => void) {
    const listeners = this.byChannel.get(channel) ?? new Set()
    this.byChannel.set(channel, listeners.add(listener))
    return () => void listeners.delete(listener)
  }

  tell(channel: string, message: unknown): void {
    for (const listener of [...(this.byChannel.get(channel) ?? [])]) listener(message as never)
  }
}

/** Whoever looks for a fault finds the console of every page in the log of the host. */
const mirrorConsole = (host: HostBridge): void =>
  listenToConsole((method, values) => host.send('page-console', { method, values }))
