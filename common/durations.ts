/**
 * Fixed lengths: a day is 86,400 seconds, whatever summer time does.
 */
export const HOUR_MS = 60 * 60 * 1000
export const DAY_SECONDS = 24 * 60 * 60
export const DAY_MS = DAY_SECONDS * 1000
