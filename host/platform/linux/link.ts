/**
 * The conversation between the host and the desktop program: one JSON text a line, in both directions.
 * Either side tells ("this happened") or asks ("answer me"). Runs in Node.js and in GJS alike.
 */

/** What one side understands: the name of each message, what it carries, and what it answers. */
export type Messages = Record<string, { payload: unknown; answer: unknown }>

export type Handlers<Understood extends Messages> = {
  [Name in keyof Understood]: (
    payload: Understood[Name]['payload'],
  ) => Understood[Name]['answer'] | Promise<Understood[Name]['answer']>
}

type Line =
  | { name: string; payload: unknown; question?: number }
  | { answerTo: number; value: unknown }
  | { answerTo: number; error: string }

interface Waiting {
  resolve: (value: unknown) => void
  reject: (error: Error) => void
}

export class Link<Remote extends Messages, Local extends Messages> {
  private readonly waiting = new Map<number, Waiting>()
  private lastQuestion = 0
  private endReason: string | null = null

  constructor(
    private readonly write: (line: string) => void,
    private readonly handlers: Handlers<Local>,
    private readonly report: (error: unknown, during: string) => void,
  ) {}

  tell<Name extends keyof Remote & string>(name: Name, payload: Remote[Name]['payload']): void {
    if (this.endReason === null) this.writeLine({ name, payload })
  }

  ask<Name extends keyof Remote & string>(
    name: Name,
    payload: Remote[Name]['payload'],
  ): Promise<Remote[Name]['answer']> {
    if (this.endReason !== null) return Promise.reject(new Error(this.endReason))
    const question = ++this.lastQuestion
    return new Promise((resolve, reject) => {
      this.waiting.set(question, { resolve: resolve as Waiting['resolve'], reject })
      this.writeLine({ name, payload, question })
    })
  }

  receive(text: string): void {
    const line = JSON.parse(text) as Line
    if ('answerTo' in line) {
      const waiting = this.waiting.get(line.answerTo)
      this.waiting.delete(line.answerTo)
      if ('error' in line) waiting?.reject(new Error(line.error))
      else waiting?.resolve(line.value)
    } else void this.handle(line)
  }

  /** Fails every open question, and all that follow. */
  end(reason: string): void {
    this.endReason = reason
    for (const { reject } of this.waiting.values()) reject(new Error(reason))
    this.waiting.clear()
  }

  private async handle({ name, payload, question }: Extract<Line, { name: string }>): Promise<void> {
    try {
      const value = await this.handlers[name as keyof Local](payload as never)
      if (question !== undefined) this.writeLine({ answerTo: question, value })
    } catch (error) {
      if (question === undefined) this.report(error, name)
      else this.writeLine({ answerTo: question, error: String((error as Error)?.message ?? error) })
    }
  }

  private writeLine(line: Line): void {
    this.write(JSON.stringify(line))
  }
}
