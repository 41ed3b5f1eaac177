/**
 * All that a user can do, by the names that a day gives it. A new act goes into the file of its subject, or into a
 * new one that is listed here.
 */
import type { Step } from '../day'
import type { User } from '../user'
import { wordOf } from '../words'
import { CARD_ACTS, emptyBin, useCard } from './cards'
import { crash, DESKTOP_ACTS, writeQuickNote } from './desktop'
import { leaveField, typeInField } from './fields'
import { readOn } from './keys'
import { dragWord } from './mouse'
import { LIST_ACTS } from './lists'
import { PLACES } from './places'
import { playWithTag, type TagAct } from './tags'
import { addPicture, goOnBeside, TEXT_ACTS } from './texts'
import { MEANWHILE, WINDOW_ACTS } from './window'

/** Those that need nothing but the pages. */
const PLAIN_ACTS = {
  ...PLACES,
  ...LIST_ACTS,
  ...WINDOW_ACTS,
  'empty-bin': emptyBin,
  'read-on': readOn,
  crash,
  write: async (user: User) => user.beginWriting(await user.find('.memo-list-editor .editor-text')),
  async ask(user: User) {
    await user.page.press('Enter')
    return true
  },
}

/** Whoever writes goes on writing afterwards. */
const ACTS_OF_WRITERS = {
  ...MEANWHILE,
  ...TEXT_ACTS,
  ...DESKTOP_ACTS,
  'drag-word': dragWord,
  'go-on-beside': goOnBeside,
}

export type PlainAct = keyof typeof PLAIN_ACTS | keyof typeof ACTS_OF_WRITERS | 'send'
export type CardAct = keyof typeof CARD_ACTS
export type { TagAct }

export type UserStep = Extract<
  Step,
  { do: PlainAct | CardAct | TagAct | 'type' | 'quick-note' | 'add-picture' | 'type-in-field' }
>

const has = <Table extends object>(table: Table, act: string): act is keyof Table & string => act in table

/** Answers whether the step could be done. */
export async function play(user: User, step: UserStep): Promise<boolean> {
  if (step.do === 'type') return user.type(wordOf(step.word))
  if (step.do === 'send') return user.send()
  if (step.do === 'add-picture') return addPicture(user, step.word)
  if (step.do === 'quick-note') return writeQuickNote(user, wordOf(step.word))
  if (has(ACTS_OF_WRITERS, step.do)) return ACTS_OF_WRITERS[step.do](user)
  // Whoever does anything else has stopped writing.
  user.written = null
  if (!has(WINDOW_ACTS, step.do)) await leaveField(user)
  if (step.do === 'type-in-field') return typeInField(user, step.field, wordOf(step.word))
  // Nothing leads to other places from the window of a single memo.
  if (has(PLACES, step.do)) await user.device.desktop?.comeHome()
  if ('tag' in step) return playWithTag(user, step.do, step.tag)
  if ('card' in step) return useCard(user, step.do, step.card)
  return PLAIN_ACTS[step.do](user)
}
