/**
 * Keeps numbers in a range, mixes between two of them, and shapes motion with curves that first
 * hold their time within 0 to 1.
 */
export const clamp = (value: number, least = 0, most = 1): number => Math.min(Math.max(value, least), most)

/**
 * A share outside 0 to 1 goes past the ends, which `easeOutBack` relies on.
 */
export const mix = (from: number, to: number, share: number): number => from + (to - from) * share

const easing = (curve: (t: number) => number) => (t: number) => curve(clamp(t))

export const easeInOutCubic = easing((t) => (t < 0.5 ? 4 * t ** 3 : 1 - (2 - 2 * t) ** 3 / 2))
export const easeOutCubic = easing((t) => 1 - (1 - t) ** 3)
export const easeInCubic = easing((t) => t ** 3)
/** Goes a little past its end, and comes back. */
export const easeOutBack = easing((t) => 1 + 2.70158 * (t - 1) ** 3 + 1.70158 * (t - 1) ** 2)
export const smoothstep = easing((t) => t * t * (3 - 2 * t))
