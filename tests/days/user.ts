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

const CARDS = '.memo-card[data-slug]:not(.is-editing), .rw-node.focused'
const RELATED_CARDS = '.related-memos .memo-card:not(.is-editing)'
/** What is done with them is often impossible: nothing was begun or deleted. */
const RARE_CARDS: CardAct[] = ['continue-draft', 'discard-draft', 'restore', 'erase', 'quote-in-memo']
const EDITORS = '.editor-text, .agent-composer-input'
/** How long a user waits for what they have asked for. */
const PATIENCE_MS = 5000
/** How long they look for what is there or isn't. */
const LOOK_MS = 700
const POLL_MS = 60
/** How long a word may take until it stands there, on a busy machine. */
const TYPING_MS = 8000

const isDone = (action: Promise<unknown>): Promise<boolean> =>
  action.then(
    () => true,
    () => false,
  )

/** Runs in the page. */
function isCaretInSight(): boolean {
  const editor = document.activeElement
  if (!editor || editor === document.body) return false
  const { top, bottom } = editor.getBoundingClientRect()
  return bottom > 0 && top < innerHeight
}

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
    /** Those that stand in live memos now. */
    private readonly liveWords: () => Promise<string[]>,
    public page: Page,
  ) {}

  /** Both addresses are those of the pages and of the service behind them. */
  static begin(
    page: Page,
    address: string,
    service: string,
    diary: Diary,
    liveWords: () => Promise<string[]>,
  ): User {
    const context = page.context()
    context.setDefaultTimeout(PATIENCE_MS)
    return new User(context, address, service, diary, liveWords, page)
  }

  /** Answers whether the step could be done. */
  async play(step: UserStep): Promise<boolean> {
    if (step.do === 'type') return this.type(wordOf(step.word))
    if (step.do === 'sync') return this.sync()
    if (step.do === 'rest') return isDone(this.page.locator('.sync-button:not(.is-syncing)').waitFor())
    if (step.do === 'offline' || step.do === 'online') return this.connect(step.do === 'online')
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
      case 'scroll':
        // Where the list is, whatever lies over it.
        await this.page.mouse.move(790, 500)
        await this.page.mouse.wheel(0, 600)
        return true
      case 'review-page':
        await this.page.evaluate(() => void (location.hash = '#/mine?source=notify'))
        return true
      case 'next-card':
        return this.press('[aria-label="下一条"]:not(:disabled)')
      case 'agent':
        await this.openAgent()
        return this.beginWriting(await this.find('.agent-composer-input'))
      case 'ask':
        await this.page.keyboard.press('Enter')
        return true
      case 'undo':
        return this.press('button', '撤销', LOOK_MS)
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
    { place = 0, patience = PATIENCE_MS } = {},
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
    return until(selector, found, patience, POLL_MS).catch(() => null)
  }

  private async press(selector: string, text?: string, patience?: number): Promise<boolean> {
    const control = await this.find(selector, text, { patience })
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
  private async goOnWriting(isElsewhere = false): Promise<boolean> {
    const hasCaret = async () => {
      const found = await this.textAtCaret()
      return found && !(isElsewhere && found.isAboveList) ? found : null
    }
    const found = await until('a caret', hasCaret, PATIENCE_MS, POLL_MS).catch(() => null)
    if (!found) return false
    await this.page.keyboard.press('Control+End')
    this.written = wordsIn(found.text)
    return true
  }

  /** What stands in the editor that has the caret. */
  private textAtCaret(): Promise<{ text: string; isAboveList: boolean } | null> {
    return this.page.evaluate((editors) => {
      const editor = document.activeElement?.closest<HTMLElement>(editors)
      if (!editor) return null
      return { text: editor.innerText, isAboveList: !!editor.closest('.memo-list-editor') }
    }, EDITORS)
  }

  private async type(word: string): Promise<boolean> {
    if (!this.written && !(await this.beginWriting(await this.find(EDITORS)))) return false
    // Nobody goes on writing in what has left the window.
    const isInSight = () => this.page.evaluate(isCaretInSight)
    await until('the editor in sight', isInSight, TYPING_MS, POLL_MS).catch(() => {
      throw new MisplacedWord(
        `The editor with "${this.written!.join(' ')}" has left the window, or lost the caret`,
      )
    })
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
    // The agent's panel lies over the buttons of the cards.
    const panel = this.page.locator('[data-testid=agent-chat-panel] [aria-label="收起对话面板"]')
    if (await panel.count()) await panel.click()
    const patience = RARE_CARDS.includes(act) ? LOOK_MS : PATIENCE_MS
    const cards = act === 'quote-in-memo' ? RELATED_CARDS : CARDS
    const card = await this.find(cards, null, { place, patience })
    if (!card) return false
    const slug = await card.getAttribute('data-slug')
    const text = await card.innerText()
    const isInWalk = await card.evaluate((element) => element.matches('.rw-node'))
    const choose = async (name: string) => {
      if (isInWalk) {
        await card.click()
        return this.press('.rw-node.focused footer button', name)
      }
      await card.hover()
      await (await card.$('.memo-more'))!.click()
      return this.press('[role=menuitem]', name, LOOK_MS)
    }
    switch (act) {
      case 'edit':
        this.edited = slug
        if (!(await choose('编辑'))) return false
        return this.answerAboutDraft('恢复编辑')
      case 'continue-draft':
      case 'discard-draft': {
        const draft = await this.find('.memo-card .memo-action', '草稿', { place, patience })
        if (!draft) return false
        if (act === 'discard-draft') await this.erase(await this.wordsBegunAt(draft))
        await draft.click()
        return this.answerAboutDraft(act === 'continue-draft' ? '恢复编辑' : '丢弃草稿')
      }
      case 'annotate':
        this.edited = slug
        return (await choose('批注')) && this.goOnWriting(true)
      case 'open': {
        await card.hover()
        const button = await card.$('[aria-label="相关笔记"], [aria-label="查看详情"]')
        await button?.click()
        return !!button
      }
      case 'quote-in-memo':
        return choose('在主笔记中引用')
      case 'pin':
        return choose(text.startsWith('置顶') ? '取消置顶' : '置顶')
      case 'delete':
        this.diary.delete(wordsIn(text))
        return choose('删除')
      case 'restore':
        this.diary.restore(wordsIn(text))
        return choose('恢复')
      case 'erase':
        await this.erase([...wordsIn(text), ...(await this.wordsBegunAt(card))])
        return choose('彻底删除')
    }
  }

  /** An earlier edit that was left is offered first. */
  private async answerAboutDraft(answer: string): Promise<boolean> {
    const question = this.page.getByRole('button', { name: answer, exact: true })
    const isOpen = async () => (await question.count()) || (await this.textAtCaret())?.isAboveList === false
    await until('an editor', isOpen, PATIENCE_MS, POLL_MS).catch(() => null)
    if (await question.count()) await question.click()
    return this.goOnWriting(true)
  }

  /** Those of unfinished texts about the memo of a card, or of the card that a button belongs to. */
  private async wordsBegunAt(element: ElementHandle<HTMLElement>): Promise<string[]> {
    const text = await element.evaluate((element) => {
      const { slug = '' } = element.closest<HTMLElement>('[data-slug]')!.dataset
      const drafts = Object.entries(localStorage).filter(([key]) => key.includes(`:${slug}`))
      return drafts.map(([, text]) => text).join(' ')
    })
    return wordsIn(text)
  }

  private async emptyBin(): Promise<boolean> {
    const texts = await this.page.locator('.memo-card').allInnerTexts()
    if (!(await this.press('.recycle-tip button:not([aria-disabled=true])', undefined, LOOK_MS))) return false
    const begun = await Promise.all(
      (await this.page.$$('.memo-card')).map((card) => this.wordsBegunAt(card as ElementHandle<HTMLElement>)),
    )
    await this.erase([...wordsIn(texts.join(' ')), ...begun.flat()])
    return this.press('button', '确定清空')
  }

  /** What is live is not given up, even where a card in the recycle bin says so. */
  private async erase(words: readonly string[]): Promise<void> {
    const live = await this.liveWords()
    this.diary.erase(words.filter((word) => !live.includes(word)))
  }

  // --- Looking for what was begun

  async read(selector: string): Promise<string> {
    return (await (await this.find(selector))?.innerText()) ?? ''
  }

  async show(place: 'home' | 'pinned' | 'bin'): Promise<void> {
    if (place === 'pinned') {
      // The first ones stand above the list, and this leads to the others.
      await this.press('.pinned-stack .more', '更多', LOOK_MS)
      await isDone(this.page.locator('.pinned-panel .memo-card').first().waitFor({ timeout: LOOK_MS }))
      return
    }
    await this.page.keyboard.press('Escape')
    await this.play({ do: place, pause: 0 })
    await this.page.locator(place === 'home' ? '.memo-list-editor' : '.recycle-tip').waitFor()
    await this.seesMemos()
  }

  async openAgent(): Promise<void> {
    const toggle = this.page.locator('[data-testid=agent-chat-panel-toggle]:visible')
    if (await toggle.count()) await toggle.click()
    // The conversation comes from the service.
    const loading = this.page.getByTestId('agent-chat-panel').getByText('加载中')
    await isDone(loading.waitFor({ state: 'detached', timeout: TYPING_MS }))
  }

  /** Sends the first text that waits behind a button on a card, and answers it; null when there is none. */
  async finishDraft(): Promise<string | null> {
    const button = this.page.locator('.memo-card .memo-action', { hasText: '草稿' }).first()
    if (!(await button.count())) return null
    // The list may still be taking in what was sent last.
    if (!(await isDone(button.click({ timeout: PATIENCE_MS })))) return ''
    await this.answerAboutDraft('恢复编辑')
    const text = (await this.textAtCaret())?.text ?? ''
    await this.page.keyboard.press('Control+Enter')
    const editor = this.page.locator('.memo-card .editor-text, .annotate-sheet-editor').first()
    await editor.waitFor({ state: 'detached' })
    return text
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
    return isDone(this.page.locator('.memo-card').first().waitFor({ timeout: TYPING_MS }))
  }

  /** As the page does by itself from time to time. A click would take the focus. */
  private async sync(): Promise<boolean> {
    await this.page.locator('.sync-button').dispatchEvent('click')
    return true
  }
}
