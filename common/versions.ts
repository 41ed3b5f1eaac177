import { version } from '../package.json'

/** The version of this client, as its package says. */
export const applicationVersion = version

const partsOf = (dotted: string) => dotted.split('.').map((part) => Number(part) || 0)

/** -1 when `a` is the older version, 1 when it is the newer one. An unknown (empty) version equals all. */
export function compareDottedVersions(a: string, b: string): -1 | 0 | 1 {
  if (!a || !b) return 0
  const [left, right] = [partsOf(a), partsOf(b)]
  for (let place = 0; place < Math.max(left.length, right.length); place++) {
    const difference = (left[place] ?? 0) - (right[place] ?? 0)
    if (difference) return difference < 0 ? -1 : 1
  }
  return 0
}

export interface VersionComparison {
  /** 1 when the latest version is newer than the current one. */
  code: 1 | 0 | -1
  type: 'OPEN_ALL_UPDATE' | 'OPEN_PART_UPDATE' | 'NO_UPDATE'
}

/** Splits "5.27.0-beta.3" into its version and 3; a version that is no beta has no such number. */
function readVersion(text: string): { base: string; beta: number | null } {
  const [base = '', beta] = text.split(/-beta/i)
  return { base, beta: beta === undefined ? null : Number(/(?<!\d)\d+$/.exec(beta)?.[0] ?? 0) }
}

/** Whether the latest version should be offered. A beta never follows a release, nor a release a beta. */
export function compareAppVersions(current: string, latest: string): VersionComparison {
  const [from, to] = [readVersion(current), readVersion(latest)]
  if ((from.beta === null) !== (to.beta === null)) return { code: 0, type: 'NO_UPDATE' }
  const betaDifference = (to.beta ?? 0) - (from.beta ?? 0)
  const code = compareDottedVersions(to.base, from.base) || (Math.sign(betaDifference) as 1 | 0 | -1)
  return { code, type: updateType(partsOf(from.base), partsOf(to.base), betaDifference) }
}

function updateType(from: number[], to: number[], betaDifference: number): VersionComparison['type'] {
  const isGreater = (place: number) => (to[place] ?? 0) > (from[place] ?? 0)
  if (isGreater(0)) return 'OPEN_ALL_UPDATE'
  return isGreater(1) || isGreater(2) || betaDifference > 0 ? 'OPEN_PART_UPDATE' : 'NO_UPDATE'
}
