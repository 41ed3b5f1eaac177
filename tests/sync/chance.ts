/** Chance that a seed repeats. */
export class Chance {
  constructor(private state: number) {}

  /** At least 0, less than 1. */
  readonly number = (): number => {
    this.state = (this.state + 0x6d2b79f5) | 0
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }

  /** A whole number from 0 up to, not including, the limit. */
  below(limit: number): number {
    return Math.floor(this.number() * limit)
  }

  pick<Option>(options: readonly Option[]): Option {
    return options[this.below(options.length)]!
  }

  /** Picks an option as often as its weight says. */
  weighted<Name extends string>(weights: Record<Name, number>): Name {
    const entries = Object.entries(weights) as [Name, number][]
    let rest = this.number() * entries.reduce((sum, [, weight]) => sum + weight, 0)
    return entries.find(([, weight]) => (rest -= weight) < 0)![0]
  }

  uuid = (): string => {
    const digits = Array.from({ length: 32 }, () => this.below(16).toString(16)).join('')
    return digits.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5')
  }
}
