/** Who answers for each scheme. A page may ask before the host has got to that. */
import type { SchemeRequest, SchemeResponse } from '../desktop'
import type { SchemeAnswer, SchemeQuestion } from './protocol'

type Answer = (request: SchemeRequest) => Promise<SchemeResponse>

export class SchemeAnswers {
  private readonly byScheme = new Map<string, Answer>()
  private readonly waiting = new Map<string, (() => void)[]>()

  serve(scheme: string, answer: Answer): void {
    this.byScheme.set(scheme, answer)
    for (const go of this.waiting.get(scheme) ?? []) go()
    this.waiting.delete(scheme)
  }

  async answer({ scheme, ...request }: SchemeQuestion): Promise<SchemeAnswer> {
    if (!this.byScheme.has(scheme))
      await new Promise<void>((go) => this.waiting.set(scheme, [...(this.waiting.get(scheme) ?? []), go]))
    const { status, headers = {}, body = '' } = await this.byScheme.get(scheme)!(request)
    return { status, headers: lowerCaseNames(headers), body: onTheWire(body) }
  }
}

function onTheWire(body: NonNullable<SchemeResponse['body']>): SchemeAnswer['body'] {
  if (typeof body === 'string') return { text: body }
  if (body instanceof Uint8Array) return { base64: Buffer.from(body).toString('base64') }
  return body
}

const lowerCaseNames = (headers: Record<string, string>) =>
  Object.fromEntries(Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]))
