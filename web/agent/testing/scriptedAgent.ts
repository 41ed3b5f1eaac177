/** A chat's store before a service whose every word the test writes, in simulated time. */
import { createApp } from 'vue'
import type { User } from '@common/service/answer'
import { createServices, usePageServices } from '@web/services'
import {
  createTestPage,
  type ScriptedAnswer,
  ScriptedService,
  SimulatedBrowser,
  SimulatedClock,
} from '@web/services/testing'
import { createPageStore, useRootStore } from '@web/store'
import type { AgentStreamFrame } from '../protocol/records'
import { useAgentChatStore } from '../store/agentChatStore'

export type Frame = [event: string, data: AgentStreamFrame]

/** The bytes of a stream of the response "r1" whose frames are numbered from 1, without those up to `after`. */
export const bytesOf = (frames: readonly Frame[], after = 0): Uint8Array<ArrayBuffer> =>
  new TextEncoder().encode(
    frames
      .map(
        ([event, data], place) =>
          `event: ${event}\ndata: ${JSON.stringify({ response_id: 'r1', sequence_number: place + 1, ...data })}\n\n`,
      )
      .slice(after)
      .join(''),
  )

export function streamOf(bytes: Uint8Array<ArrayBuffer>, { staysOpen = false } = {}): Response {
  const body = new ReadableStream({
    start(stream) {
      stream.enqueue(bytes)
      if (!staysOpen) stream.close()
    },
  })
  return new Response(body, { headers: { 'content-type': 'text/event-stream' } })
}

export const done = (data: unknown): ScriptedAnswer => ({ code: 0, data })
export const refusal = (status: number, code: string) =>
  Response.json({ error: { code, message: `No: ${code}` } }, { status })

export function openScriptedChat() {
  const service = new ScriptedService()
  const clock = new SimulatedClock()
  const browser = new SimulatedBrowser({ fetch: service.fetch, clock })
  const signIn = (id: number) => useRootStore().setMe({ id, name: 'Ana' } as User)

  /** A further window, or the same one after a restart. */
  function openWindow() {
    const window = browser.openWindow()
    window.log = { info() {}, warn() {}, error() {} }
    usePageServices(createServices(window, createTestPage({})))
    createApp({}).use(createPageStore(window.storage))
    signIn(1)
    return useAgentChatStore()
  }

  return {
    chat: openWindow(),
    openWindow,
    signIn,
    clock,
    stored: browser.stored,
    /** From now on the path below "/agent" is answered so. */
    on: (path: string, answer: ScriptedService['endpoints'][string]) =>
      void (service.endpoints[`/api/v1/agent${path}`] = answer),
    asked: (path: string) => service.requestsTo(`/api/v1/agent${path}`),
  }
}
