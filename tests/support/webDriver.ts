/** The little of WebDriver that our tests need, spoken with plain requests. */

/** How the protocol marks an element in its JSON. */
const ELEMENT = 'element-6066-11e4-a52e-4f735466cecf'

export interface WebDriver {
  call<Answer>(method: 'GET' | 'POST' | 'DELETE', path: string, body?: unknown): Promise<Answer>
}

export async function openSession(address: string): Promise<WebDriver> {
  const ask = async <Answer>(method: string, path: string, body?: unknown): Promise<Answer> => {
    const response = await fetch(`${address}${path}`, {
      method,
      headers: { 'content-type': 'application/json' },
      body: method === 'POST' ? JSON.stringify(body ?? {}) : undefined,
    })
    const { value } = (await response.json()) as { value: Answer & { error?: string; message?: string } }
    if (!response.ok) throw new Error(`${method} ${path}: ${value.error} ${value.message}`)
    return value
  }
  const { sessionId } = await ask<{ sessionId: string }>('POST', '/session', { capabilities: {} })
  return { call: (method, path, body) => ask(method, `/session/${sessionId}${path}`, body) }
}

/** One page of the running client. */
export class Page {
  constructor(
    private readonly driver: WebDriver,
    private readonly handle: string,
    /** The frame inside the page, by a selector, in which everything happens. */
    private readonly frameSelector: string | null = null,
  ) {}

  frame = (selector: string) => new Page(this.driver, this.handle, selector)

  /** Runs a function in the page and answers what it answers, promises included. */
  async run<Args extends readonly unknown[], Answer>(
    script: (...args: Args) => Answer,
    ...args: Args
  ): Promise<Awaited<Answer>> {
    const body = `const done = arguments[arguments.length - 1];
      Promise.resolve().then(() => (${script.toString()})(...[...arguments].slice(0, -1)))
        .then((value) => done({ value }), (error) => done({ error: String(error) }))`
    const answer = await this.call<{ value: Awaited<Answer>; error?: string }>('/execute/async', {
      script: body,
      args,
    })
    if (answer.error) throw new Error(answer.error)
    return answer.value
  }

  /** Makes the page work for so long, as on a slow machine: it hears nothing meanwhile. */
  keepBusy = (milliseconds: number, delay = 0): Promise<unknown> =>
    this.run(
      (milliseconds, delay) =>
        setTimeout(() => {
          const end = Date.now() + milliseconds
          while (Date.now() < end) continue
        }, delay),
      milliseconds,
      delay,
    )

  /** Sends a message to the host as the page's own code does, and answers what comes back. */
  askHost = (channel: string, payload?: unknown): Promise<unknown> =>
    this.run(
      (channel, payload) =>
        new Promise((resolve, reject) => {
          const question = -Math.random()
          document.addEventListener('kovra:from-bridge', (event) => {
            const message = JSON.parse((event as CustomEvent<string>).detail)
            if (message.question !== question) return
            if (message.kind === 'answer') resolve(message.value)
            else reject(new Error(message.message))
          })
          const detail = JSON.stringify({ kind: 'request', question, channel, payload })
          document.dispatchEvent(new CustomEvent('kovra:to-bridge', { detail }))
        }),
      channel,
      payload ?? null,
    )

  /** Sends a message that awaits no answer, as the page's own code does. */
  tellHost = (channel: string, payload?: unknown) =>
    this.run(
      (channel, payload) => {
        const detail = JSON.stringify({ kind: 'send', channel, payload })
        document.dispatchEvent(new CustomEvent('kovra:to-bridge', { detail }))
      },
      channel,
      payload ?? null,
    )

  address = () => this.run(() => window.location.href)

  /** The text of the first element that matches, or null. */
  text = (selector: string) =>
    this.run((wanted) => document.querySelector<HTMLElement>(wanted)?.innerText ?? null, selector)

  /** Notes down the page's short messages from now on. Answers a function that reads them, also those that have gone. */
  async followMessages(): Promise<() => Promise<string>> {
    await this.run(() => {
      const { dataset } = document.documentElement
      dataset.messages = ''
      const note = () => {
        for (const { textContent } of document.querySelectorAll('.snackbar-message'))
          if (!dataset.messages!.includes(textContent)) dataset.messages += `${textContent}\n`
      }
      new MutationObserver(note).observe(document.body, {
        childList: true,
        subtree: true,
        characterData: true,
      })
    })
    return () => this.run(() => document.documentElement.dataset.messages!)
  }

  async click(selector: string): Promise<void> {
    await this.call(`/element/${await this.find(selector)}/click`)
  }

  async type(selector: string, text: string): Promise<void> {
    await this.call(`/element/${await this.find(selector)}/value`, { text })
  }

  private async find(selector: string): Promise<string> {
    const found = await this.call<Record<string, string>>('/element', {
      using: 'css selector',
      value: selector,
    })
    return found[ELEMENT]!
  }

  /** The driver sees one window at a time. */
  private async call<Answer>(path: string, body?: unknown): Promise<Answer> {
    await this.driver.call('POST', '/window', { handle: this.handle })
    await this.driver.call('POST', '/frame', { id: null })
    if (this.frameSelector) {
      const value = this.frameSelector
      const frame = await this.driver.call('POST', '/element', { using: 'css selector', value })
      await this.driver.call('POST', '/frame', { id: frame })
    }
    return this.driver.call('POST', path, body)
  }
}
