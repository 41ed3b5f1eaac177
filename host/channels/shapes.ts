/** Checks that several families of channels share. */
import { isNumber, isRecord, type Check } from '@common/checks'
import type { Anchor } from '@common/host/windowMessages'

export const optional =
  <Value>(check: Check<Value>): Check<Value | undefined> =>
  (value): value is Value | undefined =>
    value === undefined || check(value)

/** A record whose fields each pass their check. It may have further ones. */
export const shaped =
  <Shape>(checks: { [Field in keyof Shape]: Check<Shape[Field]> }): Check<Shape> =>
  (value): value is Shape =>
    isRecord(value) && Object.entries<Check<unknown>>(checks).every(([field, check]) => check(value[field]))

export const isSlug = (value: unknown): value is string => typeof value === 'string' && value !== ''

export const isAnchor: Check<Anchor> = shaped({
  x: isNumber,
  y: isNumber,
  width: optional(isNumber),
  height: optional(isNumber),
})
