import { DAY_SECONDS } from '@common/durations'

/** Twenty memos of earlier days: twelve about coffee, tagged "R&D/coffee", and eight about the garden. */
export const oldMemos = () =>
  Array.from({ length: 20 }, (_, index) => ({
    content:
      index < 12
        ? `<p>#R&amp;D/coffee beans roasted and ground, cup${index}</p>`
        : `<p>#garden roses pruned and watered, bed${index}</p>`,
    created_at: Math.floor(Date.now() / 1000) - (index + 2) * DAY_SECONDS,
  }))
