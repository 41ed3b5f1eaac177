import type { ServiceMemo } from '@common/service/records'
import type { TestService } from '../support/service'
import { TAGS, type Step } from './day'
import type { Diary } from './diary'
import { wordOf, wordsIn } from './words'

export type OtherStep = Extract<Step, { do: `other-${string}` }>

/** What the user does meanwhile on another device, which always has a connection and knows the newest state. */
export class OtherDevice {
  private constructor(
    private readonly service: TestService,
    private readonly email: string,
    private readonly token: string,
    private readonly diary: Diary,
  ) {}

  static async signIn(service: TestService, email: string, diary: Diary): Promise<OtherDevice> {
    return new OtherDevice(service, email, (await service.signIn(email)).access_token, diary)
  }

  /** `edited` is the memo in which the user writes on the first device, if there is one. */
  async play(step: OtherStep, edited: string | null): Promise<boolean> {
    if (step.do === 'other-writes') {
      this.diary.typed.add(wordOf(step.word))
      await this.service.addMemos(this.email, [{ content: `<p>${wordOf(step.word)}</p>` }])
      return true
    }
    if (step.do === 'other-renames-tag') return this.renameTag(TAGS[step.tag]!)
    // Of one that was erased for good the service keeps only the name.
    const memos = (await this.service.memos(this.email)).filter(({ content }) => content)
    const isWanted = (memo: ServiceMemo) => !!memo.deleted_at === (step.do === 'other-restores')
    // The newest first, as lists show them.
    const candidates = memos.filter(isWanted).reverse()
    const memo =
      step.memo === 'edited' ? candidates.find(({ slug }) => slug === edited) : candidates[step.memo]
    if (!memo) return false
    const path = `/api/v1/memo/${memo.slug}`
    switch (step.do) {
      case 'other-edits':
        this.diary.typed.add(wordOf(step.word))
        return this.edit(memo, (content) => content.replace(/<\/p>$/, ` ${wordOf(step.word)}</p>`))
      case 'other-deletes':
        this.diary.delete(wordsIn(memo.content))
        return this.ask('DELETE', `/api/v2/memo/${memo.slug}`)
      case 'other-restores':
        this.diary.restore(wordsIn(memo.content))
        return this.ask('POST', `${path}/restore`)
      case 'other-pins':
        return this.ask('POST', `${path}/${memo.pin ? 'unpin' : 'pin'}`)
    }
  }

  private edit({ slug, content }: ServiceMemo, change: (content: string) => string): Promise<boolean> {
    return this.ask('PUT', `/api/v2/memo/${slug}`, { content: change(content) })
  }

  /** Clients rewrite the memos themselves. The next time, the tag gets its old name back. */
  private async renameTag(tag: string): Promise<boolean> {
    const memos = (await this.service.memos(this.email)).filter(({ deleted_at }) => !deleted_at)
    // One name begins with the other.
    const whole = (name: string) => new RegExp(`#${name}(?!\\w)`, 'g')
    const thoseWith = (name: string) => memos.filter(({ content }) => content.search(whole(name)) >= 0)
    const [from, to] = thoseWith(tag).length ? [tag, `${tag}2`] : [`${tag}2`, tag]
    for (const memo of thoseWith(from))
      await this.edit(memo, (content) => content.replace(whole(from), `#${to}`))
    return this.ask('PUT', '/api/v1/tag', { old_tag_name: from, name: to })
  }

  private async ask(method: string, path: string, parameters = {}): Promise<boolean> {
    const { code, message } = await this.service.call(method, path, parameters, this.token)
    if (code !== 0) throw new Error(`The other device was refused: ${method} ${path}: ${message}`)
    return true
  }
}
