/**
 * A schedule says what two people, or one with two devices, do with their memos, and what goes wrong
 * meanwhile. It is plain data: it can be printed, played again, and made shorter.
 */
import { Chance } from './chance'

export type Step = Act & {
  /**
   * Milliseconds until the next step. What the step started may still be running by then: within less than ten,
   * the database has not even finished its work.
   */
  pause: number
}

/** Memos have numbers. Where a device does not have the memo, nothing happens. */
type Act =
  | { do: 'sync' | 'reload' | 'second-window'; on: DeviceIndex }
  | { do: MemoAct; on: DeviceIndex; memo: number }
  | { do: 'write' | 'import'; on: DeviceIndex; memo: number; tag?: Tag }
  | { do: 'tag'; on: DeviceIndex; memo: number; tag: Tag }
  /** A change of one of the few tags, in all memos that carry it. */
  | { do: TagAct; on: DeviceIndex; tag: Tag }
  | { do: 'rename-tag'; on: DeviceIndex; tag: Tag; to: Tag }
  /** Brings back what the last deletions took, as the offer to undo them does. */
  | { do: 'undo' | 'empty-bin'; on: DeviceIndex }
  /** The editor opens now and saves after the time that the typing takes. */
  | { do: 'edit'; on: DeviceIndex; memo: number; typing: number }
  /** The connection breaks; the page may not notice. */
  | { do: 'offline'; on: DeviceIndex; isNoticed: boolean }
  | { do: 'online'; on: DeviceIndex }
  /** One of the next requests goes wrong. */
  | { do: 'fault'; on: DeviceIndex; request: number; how: Fault }
  /** The device has no room left: for so many milliseconds it stores nothing new. */
  | { do: 'full-disk'; on: DeviceIndex; lasting: number }
  /** The computers sleep: no timer fires, and tokens expire. */
  | { do: 'sleep'; minutes: number }

export type MemoAct =
  'pin' | 'unpin' | 'delete' | 'restore' | 'attach' | 'sort-files' | 'redate' | 'purge' | 'old-version'

export type TagAct = 'remove-tag' | 'delete-tag' | 'pin-tag' | 'unpin-tag' | 'tag-icon'

/** Memos share a few tags, and one can be renamed to another. */
const TAGS = ['tag0', 'tag1', 'tag2'] as const
/** Only a device that is alone has them: two would rename one tag at once in more ways than anybody can unite. */
const MORE_TAGS = [...TAGS, 'tag3', 'tag0/part', 'tag1/part'] as const
export type Tag = (typeof MORE_TAGS)[number]

export type DeviceIndex = 0 | 1

/**
 * `drop`: the request never arrives. `lose`: the service does its work and the answer is lost. `delay`: it takes
 * half a minute. `reject`: the service takes the token for a wrong one.
 */
export type Fault = 'drop' | 'lose' | 'delay' | 'reject' | 'error'

export interface Schedule {
  seed: number
  /** Milliseconds by which the clock of each device is wrong. One device alone is always online, and nothing fails. */
  clocks: number[]
  steps: Step[]
}

const MINUTE = 60_000

/** How often the user of a device that is alone does something else than two do. */
const ALONE = {
  edit: 8,
  tag: 8,
  'rename-tag': 30,
  'pin-tag': 3,
  'unpin-tag': 2,
  'tag-icon': 3,
  'sort-files': 4,
  sync: 2,
  offline: 0,
  online: 0,
  fault: 0,
  'full-disk': 0,
  sleep: 0,
}

export function makeSchedule(seed: number, isAlone = false): Schedule {
  const chance = new Chance(seed)
  const wrongClock = () => chance.pick([0, 0, 0, 3000, -3000, -70 * MINUTE, 70 * MINUTE, 26 * 60 * MINUTE])
  const steps: Step[] = []
  const length = 6 + chance.below(40)
  const tags: readonly Tag[] = isAlone ? MORE_TAGS : TAGS
  let written = 0
  if (isAlone) for (const tag of tags) steps.push({ do: 'write', on: 0, memo: written++, tag, pause: 0 })
  while (steps.length < length) {
    const on = isAlone ? 0 : chance.pick([0, 1] as const)
    // Mostly the latest memos, so that the devices meet.
    const memo = Math.max(written - 1 - chance.below(4), 0)
    const pause = chance.pick([0, 2, 5, 10, 100, 300, 700, 1000, 2000, 5000, 20_000])
    const act = chance.weighted({
      write: 9,
      import: 2,
      edit: written ? 22 : 0,
      tag: written ? 5 : 0,
      pin: written ? 4 : 0,
      unpin: written ? 2 : 0,
      delete: written ? 6 : 0,
      restore: written ? 5 : 0,
      attach: written ? 4 : 0,
      redate: written ? 2 : 0,
      purge: written ? 4 : 0,
      'old-version': written ? 4 : 0,
      'rename-tag': written ? 3 : 0,
      'remove-tag': written ? 1 : 0,
      'delete-tag': written ? 1 : 0,
      undo: written ? 2 : 0,
      'empty-bin': written ? 2 : 0,
      sync: 12,
      offline: 6,
      online: 6,
      fault: 14,
      reload: 4,
      'second-window': 2,
      'full-disk': 1,
      sleep: 1,
      'pin-tag': 0,
      'unpin-tag': 0,
      'tag-icon': 0,
      'sort-files': 0,
      ...(isAlone && ALONE),
    })
    switch (act) {
      case 'write':
      case 'import':
        steps.push({ do: act, on, memo: written++, pause })
        break
      case 'sync':
      case 'reload':
      case 'second-window':
      case 'online':
      case 'undo':
      case 'empty-bin':
        steps.push({ do: act, on, pause })
        break
      case 'tag':
        steps.push({ do: act, on, memo, tag: isAlone ? chance.pick(tags) : TAGS[memo % TAGS.length]!, pause })
        break
      case 'rename-tag': {
        const tag = chance.pick(tags)
        const to = isAlone ? chance.pick(tags) : TAGS[(tags.indexOf(tag) + 1) % TAGS.length]!
        if (tag !== to) steps.push({ do: act, on, tag, to, pause })
        break
      }
      case 'remove-tag':
      case 'delete-tag':
      case 'pin-tag':
      case 'unpin-tag':
      case 'tag-icon':
        steps.push({ do: act, on, tag: chance.pick(tags), pause })
        break
      case 'edit':
        steps.push({ do: act, on, memo, typing: chance.pick([0, 0, 50, 500, 4000]), pause })
        break
      case 'offline':
        steps.push({ do: act, on, isNoticed: chance.below(3) > 0, pause })
        break
      case 'fault':
        steps.push({
          do: act,
          on,
          request: chance.below(6),
          how: chance.pick(['drop', 'lose', 'lose', 'delay', 'reject', 'error'] as const),
          pause: 0,
        })
        break
      case 'full-disk':
        steps.push({ do: act, on, lasting: chance.pick([5, 100, 1000, 10_000]), pause })
        break
      case 'sleep':
        steps.push({ do: act, minutes: 40, pause })
        break
      default:
        steps.push({ do: act, on, memo, pause })
    }
  }
  const clocks = isAlone ? [wrongClock()] : [wrongClock(), wrongClock()]
  return { seed, clocks, steps }
}

/** The schedule as a person reads it, one step a line. */
export function describeSchedule({ clocks, steps }: Schedule): string {
  const lines = steps.map(({ do: act, pause, ...details }, index) => {
    const { on, ...rest } = details as Record<string, unknown>
    const words = Object.entries(rest).map(([name, value]) => `${name} ${String(value)}`)
    const device = on === undefined ? '' : on === 0 ? 'A ' : 'B '
    return `${String(index).padStart(3)}  ${device}${act} ${words.join(', ')}${pause ? ` … ${pause} ms` : ''}`.trimEnd()
  })
  return [`     clocks off by ${clocks.join(' and ')} ms`, ...lines].join('\n')
}
