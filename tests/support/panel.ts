import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { spawn } from 'node:child_process'
import type { TestDisplay } from './display'

/** A panel on the test's desktop, in which the client shows its tray icon. */
export interface TestPanel {
  /** Settles when a program has put its icon there, with the number of its pictures and its tooltip. */
  icon: Promise<string>
  /** Settles with the title and the text of the next notice. */
  notice(): Promise<string>
  clickNotice(): Promise<void>
  click(): Promise<void>
  /** The labels of the icon's menu. */
  menu(): Promise<string[]>
  choose(label: string): Promise<void>
  stop(): void
}

export async function startPanel(display: TestDisplay): Promise<TestPanel> {
  const child = spawn('gjs', ['-m', join(import.meta.dirname, 'panelProgram.js')], {
    env: display.environment,
    stdio: ['pipe', 'pipe', 'inherit'],
  })
  const waiting = new Map<string, (line: string) => void>()
  const next = (word: string) => new Promise<string>((resolve) => waiting.set(word, resolve))
  createInterface(child.stdout).on('line', (line) => {
    const [word = ''] = line.split(' ', 1)
    waiting.get(word)?.(line.slice(word.length + 1))
  })
  const ask = async (command: string): Promise<unknown> => {
    const failed = next('failed').then((reason) => Promise.reject(new Error(`${command}: ${reason}`)))
    child.stdin.write(`${command}\n`)
    return JSON.parse(await Promise.race([next('answer'), failed]))
  }
  const icon = next('icon')
  await next('ready')
  return {
    icon,
    notice: () => next('notice'),
    clickNotice: async () => void (await ask('notice')),
    click: async () => void (await ask('click')),
    menu: async () => (await ask('menu')) as string[],
    choose: async (label) => void (await ask(`choose ${label}`)),
    stop: () => child.kill(),
  }
}
