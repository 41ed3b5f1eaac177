/**
 * A day says what a user does in the pages, what their other device does meanwhile, and what goes wrong. It is plain
 * data: it can be printed, played again, and made shorter. Where a step can't be done, nothing happens.
 */
import { Chance } from '../sync/chance'
import type { CardAct, PlainAct, TagAct } from './acts'
import { FIELDS, type Field } from './acts/fields'

export type Step = Act & {
  /** Milliseconds until the next step. */
  pause: number
}

type Act =
  /** What needs no more than a look at the page: a key, or a control that is there once. */
  | { do: PlainAct }
  /** What is done with one of the cards that can be clicked, counted from the top. */
  | { do: CardAct; card: number }
  /** Real keys, wherever the caret stands. Each word is typed once, so that it can be followed. */
  | { do: 'type'; word: number }
  | { do: 'quick-note' | 'add-picture'; word: number }
  | { do: 'type-in-field'; field: Field; word: number }
  | { do: TagAct; tag: number }
  /** The other device. It writes a new memo, or changes one: that in which the user writes, or any. */
  | { do: 'other-writes'; word: number }
  | { do: 'other-edits'; word: number; memo: Target }
  | { do: OtherAct; memo: Target }
  | { do: 'other-renames-tag'; tag: number }
  /** The next requests of a kind go wrong. */
  | { do: 'fault'; requests: Requests; how: Fault; times: number }
  /** Nothing reaches the service from the user's first device, until it is online again. */
  | { do: 'offline' }
  | { do: 'online' }

type OtherAct = 'other-deletes' | 'other-pins' | 'other-restores'

export type Target = 'edited' | number

export type Requests = 'memos' | 'pulls' | 'review' | 'related' | 'tags' | 'agent'

/** `drop`: it never arrives. `lose`: the service does its work and the answer is lost. `refuse`: it says no. */
export type Fault = 'drop' | 'lose' | 'late' | 'refuse' | 'error'

/** The layouts of the user's keyboard, for days in the client's own windows. */
export type Keyboard = 'us' | 'ru,us' | 'fr'
const KEYBOARDS: Keyboard[] = ['us', 'us', 'ru,us', 'us', 'fr']

export interface Day {
  seed: number
  keyboard: Keyboard
  steps: Step[]
}

export const TAGS = ['garden', 'kitchen', 'travel']

const PLACES: Record<string, number> = {
  home: 14,
  tag: 3,
  review: 4,
  'review-page': 3,
  detail: 6,
  walk: 3,
  agent: 2,
  bin: 2,
  search: 2,
  'ai-search': 1,
  'show-day': 1,
  'show-untagged': 1,
  statistics: 1,
}

/** People go somewhere, begin to write, and are disturbed. So a day is made of such scenes. */
export function makeDay(seed: number): Day {
  const chance = new Chance(seed)
  const keyboard = KEYBOARDS[seed % KEYBOARDS.length]!
  const steps: Step[] = []
  let words = 0
  let isOffline = false
  const isLucky = (percent: number) => chance.below(100) < percent
  const add = (act: Act, pause = chance.pick([0, 0, 0, 50, 200, 700])) => void steps.push({ ...act, pause })
  /** Mostly the first ones: those are in sight, and others move them. */
  const card = () => chance.pick([0, 0, 1, 1, 1, 1, 2, 3, 5])
  const type = () => add({ do: 'type', word: words++ })

  function goTo(place: string) {
    switch (place) {
      case 'tag':
        return add({ do: 'show-tag', tag: chance.below(TAGS.length) })
      case 'review':
      case 'review-page':
        add({ do: place })
        if (isLucky(40)) add({ do: 'next-card' })
        return
      case 'detail':
        return add({ do: 'open', card: card() })
      default:
        return add({ do: place as PlainAct })
    }
  }

  function disturb() {
    const act = chance.weighted({
      'other-writes': 3,
      'other-edits': 3,
      'other-deletes': 4,
      'other-pins': 8,
      'other-restores': 1,
      'other-renames-tag': 2,
      fault: 5,
      offline: isOffline ? 0 : 1,
    })
    // What moves other memos about is as bad for a writer as what happens to their own.
    const memo: Target = isLucky(act === 'other-pins' ? 20 : 50) ? 'edited' : chance.below(8)
    if (act === 'fault')
      return add(
        {
          do: act,
          requests: chance.pick(['memos', 'memos', 'pulls', 'review', 'related', 'tags', 'agent'] as const),
          how: chance.pick(['drop', 'lose', 'lose', 'late', 'late', 'refuse', 'error'] as const),
          times: 1 + chance.below(3),
        },
        0,
      )
    if (act === 'other-writes') add({ do: act, word: words++ }, 0)
    else if (act === 'other-edits') add({ do: act, word: words++, memo }, 0)
    else if (act === 'other-renames-tag') add({ do: act, tag: chance.below(TAGS.length) }, 0)
    else if (act === 'offline') {
      isOffline = true
      return add({ do: act })
    } else add({ do: act, memo }, 0)
    add({ do: 'sync' })
    if (isLucky(70)) add({ do: 'rest' })
  }

  /** What a writer does with the text, or with the window around it. */
  function useHands() {
    const act = chance.weighted({
      'drag-word': 3,
      'undo-and-redo': 2,
      'cut-and-paste': 2,
      'add-picture': 3,
      'go-on-beside': 2,
      narrow: 2,
      'move-window': 2,
      'press-with-alt': 2,
      'quick-note': 1,
    })
    if (act === 'quick-note' || act === 'add-picture') add({ do: act, word: words++ })
    else add({ do: act })
    if (act !== 'narrow') return
    type()
    add({ do: 'widen' })
  }

  /** What changes many memos at once, or where they stand. */
  function tidyUp() {
    const act = chance.weighted({
      'rename-tag': 3,
      'remove-tag': 1,
      'tag-selection': 2,
      'delete-selection': 2,
      'sort-by-edit': 2,
      'sort-by-age': 1,
      // This device has not heard the password yet, and can't ask whether it is right.
      lock: isOffline ? 0 : 2,
    })
    if (act === 'rename-tag' || act === 'remove-tag') add({ do: act, tag: chance.below(TAGS.length) })
    else add({ do: act })
  }

  if (isLucky(10)) {
    // They sign in on a new device and look around: what the first load brings must show by itself.
    for (let places = 2; places > 0; places--) goTo(chance.weighted(PLACES))
    return { seed, keyboard, steps }
  }
  const scenes = 2 + chance.below(4)
  for (let scene = 0; scene < scenes; scene++) {
    const place = chance.weighted(PLACES)
    if (scene || place !== 'home') goTo(place)
    if (isLucky(['home', 'tag'].includes(place) ? 30 : 0)) add({ do: 'scroll' })
    if (isLucky(['home', 'tag'].includes(place) ? 25 : 0)) add({ do: 'read-on' })
    if (isLucky(15)) disturb()
    if (isLucky(15)) tidyUp()
    if (place === 'statistics') {
      disturb()
      continue
    }
    if (place === 'bin') {
      add({ do: chance.pick(['restore', 'erase', 'restore', 'erase'] as const), card: card() })
      if (isLucky(20)) add({ do: 'empty-bin' })
      continue
    }
    const begin = chance.weighted({ write: 3, edit: 9, annotate: 2 })
    if (place === 'review-page' && isLucky(40)) add({ do: 'full-screen' })
    else if (place !== 'agent') add(begin === 'write' ? { do: begin } : { do: begin, card: card() })
    for (let turns = 1 + chance.below(3); turns > 0; turns--) {
      type()
      if (place === 'detail' && isLucky(50)) add({ do: 'quote-in-memo', card: chance.below(2) })
      if (isLucky(65)) {
        disturb()
        if (isLucky(30)) disturb()
        type()
      }
      if (isLucky(30)) {
        useHands()
        type()
      }
    }
    if (place === 'agent' && isLucky(60)) add({ do: 'ask' })
    else
      add({
        do: chance.weighted({
          send: 9,
          escape: 4,
          reload: 2,
          back: 1,
          forward: 1,
          home: 1,
          'change-tab': 2,
          crash: 1,
        }),
      })
    if (isOffline) add({ do: 'online' })
    isOffline = false
    if (isLucky(35)) {
      const act = chance.weighted({
        delete: 4,
        pin: 3,
        'continue-draft': 4,
        'discard-draft': 1,
        'quote-in-memo': place === 'detail' ? 9 : 0,
      })
      add({ do: act, card: card() })
      if (act === 'delete' && isLucky(40)) add({ do: 'undo' })
    }
    if (isLucky(20)) {
      add({ do: 'type-in-field', field: chance.pick(FIELDS), word: words++ })
      if (isLucky(50)) disturb()
    }
  }
  return { seed, keyboard, steps }
}

/** The day as a person reads it, one step a line. */
export const describeDay = ({ steps }: Day): string =>
  steps
    .map(({ do: act, pause, ...details }, index) => {
      const words = Object.entries(details).map(([name, value]) => `${name} ${String(value)}`)
      return `${String(index).padStart(3)}  ${act} ${words.join(', ')}${pause ? ` … ${pause} ms` : ''}`.trimEnd()
    })
    .join('\n')
