/** The one file of an export that holds its texts. */
import { safeFileName } from '@common/fileNames'
import { environment } from '@web/services'
import { useAppStore } from '@web/store'
import type { ExportedMemo } from './memoSource'

export interface ExportSummary {
  userName: string
  /** "2025-1-7" */
  date: string
  total: number
  /** "YYYY-MM", newest first. */
  months: string[]
  /** As they stand in markup. */
  tags: string[]
}

/** A way to write memos down. */
export interface DocumentForm {
  extension: string
  block(memo: ExportedMemo): string
  /** What stands before the blocks, and what after them. */
  frame(summary: ExportSummary): [head: string, tail: string]
}

/** Up to so many memos, "auto" builds the document as one text. */
const MOST_BUILT_WHOLE = 2000
/** With the rest of its name, this many characters fit into the name of a file. */
const LONGEST_NAME = 40

export class ExportDocument {
  /** The import knows an export by the end of this name. */
  readonly name: string
  count = 0
  private readonly pieces: (string | Blob)[] = []
  private readonly months = new Set<string>()
  private readonly tags = new Set<string>()
  /** Each piece leaves the page's own memory as soon as it is written. */
  private readonly isStreamed: boolean

  constructor(
    private readonly form: DocumentForm,
    private readonly userName: string,
    expected: number,
  ) {
    const mode = useAppStore().exportHtmlMode
    this.isStreamed = mode === 'streaming' || (mode !== 'traditional' && expected > MOST_BUILT_WHOLE)
    this.name = safeFileName(`${[...userName].slice(0, LONGEST_NAME).join('')}的笔记.${form.extension}`)
  }

  add(memos: readonly ExportedMemo[]): void {
    for (const { created_at, tags } of memos) {
      this.months.add(created_at.slice(0, 7))
      for (const tag of tags) this.tags.add(tag)
    }
    const text = memos.map(this.form.block).join('')
    this.pieces.push(this.isStreamed ? new Blob([text]) : text)
    this.count += memos.length
  }

  /** The head comes last: only now is it known what the document really holds. */
  finish(): Blob {
    const today = new Date(environment.clock.now())
    const [head, tail] = this.form.frame({
      userName: this.userName,
      date: `${today.getFullYear()}-${today.getMonth() + 1}-${today.getDate()}`,
      total: this.count,
      months: [...this.months].sort().reverse(),
      tags: [...this.tags].sort(new Intl.Collator('zh').compare),
    })
    const parts = [head, ...this.pieces, tail]
    return new Blob(this.isStreamed ? parts : [parts.join('')])
  }
}
