/** A user at the pages: sees what can be seen, clicks what can be clicked, and types with real keys. */
import type { BrowserContext, ElementHandle, Page } from 'playwright-core'
import { until } from '../support/processes'
import { TAGS, type CardAct, type Step } from './day'
import type { Diary } from './diary'
import { wordOf, wordsIn } from './words'

export type UserStep = Exclude<
  Step,
  { do: 'fault' | `other-${'writes' | 'edits' | 'deletes' | 'pins' | 'restores' | 'renames-tag'}` }
>

/** A word did not appear where it was typed. Nobody goes on after that. */
export class MisplacedWord extends Error {}

const EDITORS = '.editor-text, .agent-composer-input'
/** How long a user looks for what should be there. */
const PATIENCE_MS = 1500
/** How long a word may take until it stands there, on a busy machine. */
const TYPING_MS = 8000

export class User {
  /** The words that stand in the editor in which the user believes to write; null when they write nowhere. */
  private written: string[] | null = null
  /** The memo whose editor was opened last. */
  edited: string | null = null

  private constructor(
    private readonly context: BrowserContext,
    private readonly address: string,
    private readonly service: string,
    private readonly diary: Diary,
    public page: Page,
  ) {}

  /** Both addresses are those of the pages and of the service behind them. */
  static begin(page: Page, address: string, service: string, diary: Diary): User {
    const context = page.context()
    context.setDefaultTimeout(PATIENCE_MS)
    return new User(context, address, service, diary, page)
  }

  /** Answers whether the step could be done. */
  async play(step: UserStep): Promise<boolean> {
    if (step.do === 'type') return this.type(wordOf(step.word))
    if (step.do === 'sync') return this.sync()
    if (step.do === 'offline' || step.do === 'online') {
      return this.connect(step.do === 'online')
    }
    if (step.do === 'send') return this.send()
    // Whoever does anything else has stopped writing.
    this.written = null
    if ('card' in step) return this.useCard(step.do, step.card)
    switch (step.do) {
      case 'write':
        return this.beginWriting(await this.find('.memo-list-editor .editor-text'))
      case 'escape':
        await this.page.keyboard.press('Escape')
        return true
      case 'reload':
        await this.page.reload()
        return this.seesMemos()
      case 'back':
        return this.page.evaluate(() => {
          const { navigation } = window as unknown as { navigation: { currentEntry: { index: number } } }
          const isPossible = navigation.currentEntry.index > 0
          if (isPossible) history.back()
          return isPossible
        })
      case 'forward':
        await this.page.evaluate(() => history.forward())
        return true
      case 'home':
        return this.press('.sidebar-row-label', '全部笔记')
      case 'show-tag':
        return this.press('.tag-label', TAGS[step.tag])
      case 'bin':
        return this.press('.sidebar-row-label', '回收站')
      case 'review':
        return this.press('.sidebar-row-label', '每日回顾')
      case 'walk':
        return this.press('.sidebar-row-label', '随机漫步')
      case 'review-page':
        await this.page.evaluate(() => void (location.hash = '#/mine?source=notify'))
        return true
      case 'next-card':
        return this.press('[aria-label="下一条"]')
      case 'agent':
        await this.press('[data-testid=agent-chat-panel-toggle]')
        return this.beginWriting(await this.find('.agent-composer-input'))
      case 'ask':
        await this.page.keyboard.press('Enter')
        return true
      case 'undo':
        return this.undo()
      case 'empty-bin':
        return this.emptyBin()
      case 'change-tab':
        return this.changeTab()
      default:
        return false
    }
  }

  // --- Looking

  /** An element with this text that a click would reach, once there is one. */
  private async find(
    selector: string,
    text: string | null = null,
    place = 0,
  ): Promise<ElementHandle<HTMLElement> | null> {
    const found = async () => {
      const handle = await this.page.evaluateHandle(
        ([selector, text, place]) => {
          const isInReach = (element: HTMLElement) => {
            if (text !== null) element.scrollIntoView({ block: 'nearest' })
            const { left, top, width, height } = element.getBoundingClientRect()
            const x = left + Math.min(width / 2, 300)
            const y = Math.max(top, 0) + Math.min(height, 40) / 2
            const hit = document.elementFromPoint(x, y)
            return !!hit && element.contains(hit)
          }
          const elements = [...document.querySelectorAll<HTMLElement>(selector)]
            .filter((element) => text === null || element.innerText.trim() === text)
            .filter(isInReach)
          return elements[place % elements.length] ?? null
        },
        [selector, text, place] as const,
      )
      return handle.asElement()
    }
    return until(selector, found, PATIENCE_MS).catch(() => null)
  }

  private async press(selector: string, text?: string): Promise<boolean> {
    const control = await this.find(selector, text)
    await control?.click()
    return !!control
  }

  // --- Writing

  private async beginWriting(editor: ElementHandle<HTMLElement> | null): Promise<boolean> {
    if (!editor) return false
    await editor.click()
    return this.goOnWriting()
  }

  /** Waits for the caret and puts it behind the text, so that no word is written into another. */
  private async goOnWriting(): Promise<boolean> {
    const text = await until('a caret', () => this.textAtCaret(), PATIENCE_MS).catch(() => null)
    if (!text) return false
    await this.page.keyboard.press('Control+End')
    this.written = wordsIn(text.text)
    return true
  }

  /** What stands in the editor that has the caret. */
  private textAtCaret(): Promise<{ text: string } | null> {
    return this.page.evaluate((editors) => {
      const editor = document.activeElement?.closest<HTMLElement>(editors)
      return editor ? { text: editor.innerText } : null
    }, EDITORS)
  }

  private async type(word: string): Promise<boolean> {
    if (!this.written && !(await this.beginWriting(await this.find(EDITORS)))) return false
    this.diary.typed.add(word)
    const expected = [...this.written!, word]
    await this.page.keyboard.type(` ${word}`, { delay: 10 })
    const isThere = async () => {
      const text = (await this.textAtCaret())?.text
      return text !== undefined && expected.every((other) => text.includes(other))
    }
    await until(word, isThere, TYPING_MS).catch(async () => {
      const shown = (await this.textAtCaret())?.text
      const place = shown === undefined ? 'in no editor' : `in an editor with "${shown.trim()}"`
      throw new MisplacedWord(
        `${word} was typed behind "${this.written!.join(' ')}", and the caret stands ${place}`,
      )
    })
    this.written = expected
    return true
  }

  private async send(): Promise<boolean> {
    const editor = await this.textAtCaret()
    await this.page.keyboard.press('Control+Enter')
    this.written = null
    return !!editor
  }

  // --- Cards

  private async useCard(act: CardAct, place: number): Promise<boolean> {
    const card = await this.find('.memo-card[data-slug]:not(.is-editing), .rw-node.focused', null, place)
    if (!card) return false
    const slug = await card.getAttribute('data-slug')
    const text = wordsIn(await card.innerText())
    const isInWalk = await card.evaluate((element) => element.matches('.rw-node'))
    const choose = async (name: string) => {
      if (isInWalk) {
        await card.click()
        return this.press('.rw-node.focused footer button', name)
      }
      await card.hover()
      await (await card.$('.memo-more'))!.click()
      return this.press('[role=menuitem]', name)
    }
    switch (act) {
      case 'edit':
        this.edited = slug
        if (!(await choose('编辑'))) return false
        return this.answerAboutDraft('恢复编辑')
      case 'continue-draft':
      case 'discard-draft': {
        const draft = await this.find('.memo-card .memo-action', '草稿', place)
        if (!draft) return false
        await draft.click()
        return this.answerAboutDraft(act === 'continue-draft' ? '恢复编辑' : '丢弃草稿')
      }
      case 'annotate':
        this.edited = slug
        return (await choose('批注')) && this.goOnWriting()
      case 'open': {
        await card.hover()
        const button = await card.$('[aria-label="相关笔记"], [aria-label="查看详情"]')
        await button?.click()
        return !!button
      }
      case 'quote-in-memo':
        return choose('在主笔记中引用')
      case 'pin':
        return (await choose('置顶')) || choose('取消置顶')
      case 'delete':
        this.diary.delete(text)
        return choose('删除')
      case 'restore':
        this.diary.restore(text)
        return choose('恢复')
      case 'erase':
        this.diary.erase(text)
        return choose('彻底删除')
    }
  }

  /** An earlier edit that was left is offered first. */
  private async answerAboutDraft(answer: string): Promise<boolean> {
    const question = this.page.getByRole('button', { name: answer, exact: true })
    await until(
      'an editor',
      async () => (await question.count()) || (await this.textAtCaret()),
      PATIENCE_MS,
    ).catch(() => null)
    if (await question.count()) await question.click()
    return this.goOnWriting()
  }

  private async undo(): Promise<boolean> {
    const isDone = await this.press('button', '撤销')
    if (isDone) this.diary.deleted.clear()
    return isDone
  }

  private async emptyBin(): Promise<boolean> {
    const texts = await this.page.locator('.memo-card').allInnerTexts()
    if (!(await this.press('.recycle-tip button'))) return false
    this.diary.erase(wordsIn(texts.join(' ')))
    return this.press('button', '确定清空')
  }

  // --- The window

  private async changeTab(): Promise<boolean> {
    const others = this.context.pages().filter((page) => page !== this.page)
    this.page = others[0] ?? (await this.context.newPage())
    if (!others.length) await this.page.goto(`${this.address}/#/mine`)
    await this.page.bringToFront()
    return this.seesMemos()
  }

  /** The pages themselves lie on the device. */
  private async connect(isConnected: boolean): Promise<boolean> {
    await this.context.unrouteAll()
    if (!isConnected) await this.context.route(`${this.service}/**`, (route) => route.abort())
    return true
  }

  private seesMemos(): Promise<boolean> {
    const card = this.page.locator('.memo-card').first()
    return card.waitFor({ timeout: TYPING_MS }).then(
      () => true,
      () => false,
    )
  }

  /** As the page does by itself from time to time. A click would take the focus. */
  private async sync(): Promise<boolean> {
    await this.page.locator('.sync-button').dispatchEvent('click')
    return true
  }
}
