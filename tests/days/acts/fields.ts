/** Texts that are no memos. Each stands in a field of its own sheet, and there it must stand again, sign for sign. */
import { LOOK_MS, MisplacedWord, PATIENCE_MS, TYPING_MS, type User } from '../user'

type Way = readonly (readonly [selector: string, text?: string])[]

const AI_SETTINGS = [['.user-menu-trigger'], ['[role=menuitem]'], ['.settings-nav-row', 'kovra AI']] as const

/** By the names of the fields: what is clicked, one after the other, until the field is there. */
const WAYS = {
  关于我: [...AI_SETTINGS, ['[role=tab]', '设置']],
  'user.md': [...AI_SETTINGS, ['[aria-label="user.md"] button', '编辑']],
  提示词: [['.sidebar-row-label', 'AI 洞察'], ['[aria-label="添加自定义视角"]']],
  问题描述: [['.user-menu-trigger'], ['[role=menuitem]', '帮助与反馈'], ['[role=dialog] button', '提交反馈']],
} satisfies Record<string, Way>

export type Field = keyof typeof WAYS
export const FIELDS = Object.keys(WAYS) as Field[]

const selectorOf = (name: Field) => `textarea[aria-label="${name}"]`
const SHEET = '[role=dialog]'
const OPEN_FIELD = `${SHEET} textarea`

/** Its sheet lies over everything else. */
export async function leaveField(user: User): Promise<void> {
  if (await user.isThere(OPEN_FIELD)) await leaveSheets(user)
}

/** The first Escape may only end what is written there. */
async function leaveSheets(user: User): Promise<void> {
  for (let tries = 0; tries < 3 && (await user.isThere(SHEET)); tries++) {
    await user.page.press('Escape')
    await user.waitFor(LOOK_MS, (sheet) => !document.querySelector(sheet), SHEET)
  }
}

/** Answers whether the field is there. What was typed into it before must be all that has changed. */
async function openField(user: User, name: Field): Promise<boolean> {
  await user.device.desktop?.comeHome()
  await leaveSheets(user)
  const way: Way = [...WAYS[name], [selectorOf(name)]]
  for (const [index, [next]] of way.slice(1).entries())
    if (!(await pressUntil(user, way[index]!, next))) {
      await user.page.press('Escape')
      return false
    }
  await user.press(selectorOf(name))
  await expectText(user, name)
  return true
}

/** What moves while its sheet fills may be missed at first. */
async function pressUntil(user: User, [selector, text]: Way[number], next: string): Promise<boolean> {
  for (let tries = 0; tries < 3; tries++) {
    await user.press(selector, { text })
    if (await user.waitFor(PATIENCE_MS, scrollTo, next)) return true
  }
  return false
}

async function expectText(user: User, name: Field): Promise<void> {
  const typed = user.diary.fields.get(name)
  if (typed === undefined || (await user.waitFor(TYPING_MS, hasText, selectorOf(name), typed))) return
  const text = await user.page.run(readField, selectorOf(name))
  throw new MisplacedWord(`"${name}" has "${text}" where "${typed}" was typed`)
}

export async function typeInField(user: User, name: Field, word: string): Promise<boolean> {
  if (!(await openField(user, name))) return false
  await user.page.press('Control+End')
  user.diary.fields.set(name, `${await user.page.run(readField, selectorOf(name))} ${word}`)
  await user.page.type(` ${word}`)
  await expectText(user, name)
  return true
}

/** Looks at each text once more, as somebody does who goes on with it. */
export async function expectFields(user: User): Promise<void> {
  for (const name of user.diary.fields.keys()) {
    if (!(await openField(user, name))) throw new MisplacedWord(`Nothing leads to the text of "${name}"`)
    await leaveField(user)
  }
}

// These run in the page.

function scrollTo(selector: string): boolean {
  const element = document.querySelector(selector)
  element?.scrollIntoView({ block: 'nearest' })
  return !!element
}

const readField = (selector: string) => document.querySelector<HTMLTextAreaElement>(selector)?.value

const hasText = (selector: string, text: string) =>
  document.querySelector<HTMLTextAreaElement>(selector)?.value === text
