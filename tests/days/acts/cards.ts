/** What a user does with a card. */
import { wordsIn } from '../words'
import { EDITORS, LOOK_MS, PATIENCE_MS, type Sight, type User } from '../user'

const CARDS = '.memo-card[data-slug]:not(.is-editing), .rw-node.focused'
const RELATED_CARDS = '.related-memos .memo-card:not(.is-editing)'
const DRAFT_BUTTON = '.memo-card .memo-action'

interface CardAct {
  play: (user: User, card: Sight) => Promise<boolean>
  /** Instead of all that can be clicked. */
  cards?: string
  /** It is often impossible: nothing was begun or deleted. So nobody looks for long. */
  isRare?: true
}

export const CARD_ACTS = {
  edit: {
    async play(user, card) {
      user.edited = card.slug
      return (await choose(user, card, '编辑')) && answerAboutDraft(user, '恢复编辑')
    },
  },
  annotate: {
    async play(user, card) {
      user.edited = card.slug
      return (await choose(user, card, '批注')) && user.goOnWriting(true)
    },
  },
  open: {
    async play(user, card) {
      const names = ['相关笔记', '查看详情'].map((name) => `[aria-label="${name}"]`)
      if (!(await pressOn(user, card, `:is(${names.join()})`))) return false
      // Whoever opens a memo waits for it.
      return !!(await user.waitFor(PATIENCE_MS, () => !!document.querySelector('.shown-memo')))
    },
  },
  pin: {
    play: (user, card) => choose(user, card, card.text.startsWith('置顶') ? '取消置顶' : '置顶'),
  },
  delete: {
    play(user, card) {
      user.diary.delete(wordsIn(card.text))
      return choose(user, card, '删除')
    },
  },
  'continue-draft': {
    isRare: true,
    async play(user) {
      const isChosen = await user.press(DRAFT_BUTTON, { text: '草稿', patience: LOOK_MS })
      return isChosen && answerAboutDraft(user, '恢复编辑')
    },
  },
  'discard-draft': {
    isRare: true,
    async play(user) {
      const button = await user.find(DRAFT_BUTTON, { text: '草稿', patience: LOOK_MS })
      if (!button) return false
      await user.erase(await user.wordsBegunAbout(button.slug!))
      await user.click(button)
      return answerAboutDraft(user, '丢弃草稿')
    },
  },
  'quote-in-memo': {
    isRare: true,
    cards: RELATED_CARDS,
    play: (user, card) => choose(user, card, '在主笔记中引用'),
  },
  restore: {
    isRare: true,
    play(user, card) {
      user.diary.restore(wordsIn(card.text))
      return choose(user, card, '恢复')
    },
  },
  erase: {
    isRare: true,
    async play(user, card) {
      await user.erase([...wordsIn(card.text), ...(await user.wordsBegunAbout(card.slug!))])
      return choose(user, card, '彻底删除')
    },
  },
} satisfies Record<string, CardAct>

export async function useCard(user: User, act: keyof typeof CARD_ACTS, place: number): Promise<boolean> {
  // The agent's panel lies over the buttons of the cards.
  await user.click(
    await user.find('[data-testid=agent-chat-panel] [aria-label="收起对话面板"]', { patience: 0 }),
  )
  const { play, cards = CARDS, isRare }: CardAct = CARD_ACTS[act]
  const card = await user.find(cards, { place, patience: isRare ? LOOK_MS : PATIENCE_MS })
  return !!card && play(user, card)
}

/** Presses a button of the card, which shows once the pointer is there. */
async function pressOn(user: User, card: Sight, button: string): Promise<boolean> {
  await user.page.point(card.x, card.y)
  return user.press(`[data-slug="${card.slug}"] ${button}`)
}

/** Chooses from the menu of the card. */
async function choose(user: User, card: Sight, name: string): Promise<boolean> {
  if (await user.isThere('.rw-node')) {
    await user.click(card)
    return user.press('.rw-node.focused footer button', { text: name })
  }
  return (
    (await pressOn(user, card, '.memo-more')) &&
    user.press('[role=menuitem]', { text: name, patience: LOOK_MS })
  )
}

/** An earlier edit that was left is offered first. */
async function answerAboutDraft(user: User, answer: string): Promise<boolean> {
  const isAsked = await user.waitFor(
    PATIENCE_MS,
    (answer, editors) => {
      const names = [...document.querySelectorAll('button')].map(({ innerText }) => innerText.trim())
      const editor = document.activeElement?.closest(editors)
      return names.includes(answer) ? 'yes' : editor && !editor.closest('.memo-list-editor') ? 'no' : null
    },
    answer,
    EDITORS,
  )
  if (isAsked === 'yes') await user.press('button', { text: answer })
  return user.goOnWriting(true)
}

export async function emptyBin(user: User): Promise<boolean> {
  if (!(await user.press('.recycle-tip button:not([aria-disabled=true])', { patience: LOOK_MS })))
    return false
  const memos = await user.page.run(memosInBin)
  const begun = await Promise.all(memos.map(({ slug }) => user.wordsBegunAbout(slug)))
  await user.erase([...memos.flatMap(({ content }) => wordsIn(content)), ...begun.flat()])
  return user.press('button', { text: '确定清空' })
}

/** Runs in the page: the cards show only those that have room in the window. */
async function memosInBin(): Promise<{ slug: string; content: string }[]> {
  const opening = indexedDB.open('kovra')
  await new Promise((resolve) => (opening.onsuccess = resolve))
  const reading = opening.result.transaction('memos').objectStore('memos').getAll()
  await new Promise((resolve) => (reading.onsuccess = resolve))
  opening.result.close()
  return reading.result.filter(({ deleted_at_long }) => deleted_at_long)
}

/** Sends the first text that waits behind a button on a card, and answers it; null when there is none. */
export async function finishDraft(user: User): Promise<string | null> {
  const button = await user.find(DRAFT_BUTTON, { text: '草稿', patience: LOOK_MS })
  if (!button) return null
  await user.click(button)
  await answerAboutDraft(user, '恢复编辑')
  const text = (await user.textAtCaret())?.text ?? ''
  await user.page.press('Control+Enter')
  await user.waitFor(
    PATIENCE_MS,
    () => !document.querySelector('.memo-card .editor-text, .annotate-sheet-editor'),
  )
  return text
}
