/** Reading answers whose fields may be missing, or of another type than promised. */
import { isRecord, isText, parseJson } from '@common/checks'
import type { Outcome } from '@web/services'

export const recordOf = (value: unknown): Record<string, unknown> => (isRecord(value) ? value : {})

export const textOf = (value: unknown): string => String(value ?? '')

export const trimmed = (value: unknown): string => textOf(value).trim()

/** A value that came either as it is or as its JSON. */
export const parsed = (value: unknown): unknown => (isText(value) ? parseJson(value) : value)

/** The data of an answer; empty when it has none. */
export const dataIn = <Data>(outcome: Outcome<Data>): Partial<NonNullable<Data>> =>
  recordOf(outcome.kind === 'failed' ? null : outcome.data) as Partial<NonNullable<Data>>

/** The host of a web address; empty for anything else. */
export const hostOf = (address: unknown): string =>
  isText(address) && URL.canParse(address) ? new URL(address).hostname : ''
