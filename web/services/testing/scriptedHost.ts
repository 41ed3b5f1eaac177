import type { HostBridge, HostCommands, HostPushes, HostRequests } from '@common/host/messages'

type Answers = {
  [Name in keyof HostRequests]?: (
    payload: HostRequests[Name]['payload'],
  ) => HostRequests[Name]['answer'] | Promise<HostRequests[Name]['answer']>
}

/** A host that answers what the test says, and remembers what it was sent. */
export interface ScriptedHost extends HostBridge {
  answers: Answers
  sent: { channel: keyof HostCommands; payload: unknown }[]
  push<Name extends keyof HostPushes>(channel: Name, message: HostPushes[Name]): void
}

export function createScriptedHost(
  kind: HostBridge['kind'] = 'browser',
  answers: Answers = {},
): ScriptedHost {
  const listeners = new Map<keyof HostPushes, Set<(message: never) => void>>()
  const sent: ScriptedHost['sent'] = []
  return {
    kind,
    windowId: 0,
    shared: { theme: 'light', system: 'linux', isStoreBuild: false, canStayOnTop: true, imageCache: {} },
    answers,
    sent,
    send: (channel, ...payload) => void sent.push({ channel, payload: payload[0] }),
    async request(channel, ...payload) {
      const answer = answers[channel]
      if (!answer) throw new Error(`This test has no answer to ${channel}`)
      return answer(payload[0] as never)
    },
    listen(channel, listener) {
      const ofChannel = listeners.get(channel) ?? new Set()
      listeners.set(channel, ofChannel.add(listener))
      return () => ofChannel.delete(listener)
    },
    filesOf: async (event) => [...((event as DragEvent).dataTransfer?.files ?? [])],
    push: (channel, message) => listeners.get(channel)?.forEach((listener) => listener(message as never)),
  }
}
