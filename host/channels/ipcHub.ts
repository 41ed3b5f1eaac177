/**
 * The one door for what pages send. A family of channels is a list in a file of its own: each channel
 * says what its payload must be, and what it does. The hub sees to the rest: it drops a payload of
 * another form, logs, catches every error, and answers a request in any case.
 */
import type { Check } from '@common/checks'
import type { HostCommands, HostRequests, WindowRole } from '@common/host/messages'
import { withoutMemoText } from '../log/redaction'
import type { DesktopWindow, PageMessage } from '../platform/desktop'

export interface Channel {
  name: keyof HostCommands | keyof HostRequests
  isPayload: Check<unknown>
  run: (payload: never, from: DesktopWindow) => unknown
  /** What a request answers when it can't be served. Pages never see a failure. */
  neutral: unknown
  /** False for channels that are themselves a log, or carry what the user wrote. */
  isLogged: boolean
  /** Serves only windows of this role, so that each kind of window can answer the same name in its own way. */
  role?: WindowRole
}

export const command = <Name extends keyof HostCommands>(
  name: Name,
  isPayload: Check<HostCommands[Name]>,
  run: (payload: HostCommands[Name], from: DesktopWindow) => void | Promise<void>,
  { isLogged = true } = {},
): Channel => ({ name, isPayload, run, neutral: undefined, isLogged })

export const request = <Name extends keyof HostRequests>(
  name: Name,
  isPayload: Check<HostRequests[Name]['payload']>,
  neutral: HostRequests[Name]['answer'],
  run: (
    payload: HostRequests[Name]['payload'],
    from: DesktopWindow,
  ) => HostRequests[Name]['answer'] | Promise<HostRequests[Name]['answer']>,
  { isLogged = true } = {},
): Channel => ({ name, isPayload, run, neutral, isLogged })

export const sentBy = (role: WindowRole, channels: readonly Channel[]): readonly Channel[] =>
  channels.map((channel) => ({ ...channel, role }))

/** For channels whose payload says nothing. */
export const anything = <Value>(_value: unknown): _value is Value => true

/** For channels that carry nothing. */
export const nothing = (value: unknown): value is void => value === undefined || value === null

interface HubLog {
  info(...values: unknown[]): void
  warn(...values: unknown[]): void
  error(...values: unknown[]): void
}

export class IpcHub {
  private readonly channels = new Map<string, Channel[]>()

  constructor(private readonly log: HubLog) {}

  /** Fails when a message would have two takers: the later one would silence the earlier. */
  register(...families: (readonly Channel[])[]): void {
    for (const channel of families.flat()) {
      const others = this.channels.get(channel.name) ?? []
      if (others.some(({ role }) => !role || !channel.role || role === channel.role))
        throw new Error(`The channel "${channel.name}" is claimed twice`)
      this.channels.set(channel.name, [...others, channel])
    }
  }

  listenTo(window: DesktopWindow): void {
    window.on('message', (message) => void this.handle(message, window))
  }

  private async handle(
    { channel: name, payload, answer, fail }: PageMessage,
    from: DesktopWindow,
  ): Promise<void> {
    const channel = this.channels.get(name)?.find(({ role }) => !role || role === from.role)
    if (!channel) {
      this.log.warn(name, 'is served by nobody')
      fail?.(`${name} is served by nobody`)
      return
    }
    try {
      if (!channel.isPayload(payload)) throw new Error(`${name} got a payload of another form`)
      if (channel.isLogged) this.log.info(name, ...(nothing(payload) ? [] : [withoutMemoText(payload)]))
      const result = await channel.run(payload as never, from)
      answer?.(result)
    } catch (error) {
      this.log.error(name, error)
      answer?.(channel.neutral)
    }
  }
}
