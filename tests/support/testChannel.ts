import { connect, type Socket } from 'node:net'
import { createInterface } from 'node:readline'
import type { TestMessages } from '../../host/platform/linux/testMessages'
import { until } from './processes'

export type AskDesktop = <Name extends keyof TestMessages>(
  name: Name,
  payload: TestMessages[Name]['payload'],
) => Promise<TestMessages[Name]['answer']>

/** Waits until the client has opened its socket for tests, and speaks with it. */
export async function openTestChannel(path: string): Promise<AskDesktop> {
  const socket = await until('the test channel of the client', () => open(path))
  const waiting: ((line: string) => void)[] = []
  createInterface(socket).on('line', (line) => waiting.shift()?.(line))
  return async (name, payload) => {
    const line = await new Promise<string>((resolve) => {
      // Answers come in the order of the questions.
      waiting.push(resolve)
      socket.write(`${JSON.stringify({ name, payload })}\n`)
    })
    const answer = JSON.parse(line) as { value: never; error?: string }
    if (answer.error) throw new Error(answer.error)
    return answer.value
  }
}

const open = (path: string) =>
  new Promise<Socket | null>((resolve) => {
    const socket = connect(path, () => resolve(socket))
    socket.on('error', () => resolve(null))
  })
