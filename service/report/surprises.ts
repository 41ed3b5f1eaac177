import { DAY_MS } from '@common/durations'
import type { AnnualReport } from '@common/service/annualReport'
import { dayText, Tally, type Reader, type YearMemo } from './yearMemo'

type Surprise = AnnualReport['report_data']['surprises'][number]

const daysBetween = (first: string, last: string) => (Date.parse(last) - Date.parse(first)) / DAY_MS

/** The longest row of days with memos, and the longest time between two such days. */
function rhythmOf(days: readonly string[]) {
  let streak = { length: 0, from: '', to: '' }
  let pause = { length: 0, from: '', to: '' }
  let start = ''
  for (const [index, day] of days.entries()) {
    const before = days[index - 1]
    const gap = before ? daysBetween(before, day) - 1 : 0
    if (!before || gap > 0) start = day
    if (before && gap > pause.length) pause = { length: gap, from: before, to: day }
    const length = daysBetween(start, day) + 1
    if (length > streak.length) streak = { length, from: start, to: day }
  }
  return { streak, pause }
}

/** Facts that a writer does not know of their own year. One that would be no surprise is left out. */
export function surpriseReader(): Reader<Surprise[]> {
  const [days, hours, tags] = [new Tally(), new Tally(), new Tally()]
  let longest: YearMemo | undefined

  return {
    read(memo) {
      days.add(memo.time.slice(0, 10))
      hours.add(memo.time.slice(11, 13))
      for (const tag of memo.tags) tags.add(tag)
      if (memo.length > (longest?.length ?? 0)) longest = memo
    },

    result() {
      const [day, dayCount] = days.ranking()[0] ?? ['', 0]
      const [hour, hourCount] = hours.ranking()[0] ?? ['', 0]
      const [tag, tagCount] = tags.ranking()[0] ?? ['', 0]
      const { streak, pause } = rhythmOf([...days.keys()].sort())
      const surprises: (Surprise | false | undefined)[] = [
        dayCount > 1 && {
          hook: '有一天，你想说的话特别多。',
          highlight: `${dayText(day)}，${dayCount} 条笔记`,
          reflection: `这一年有 ${days.size} 天留下了记录，没有哪天比它更多。还记得那天发生了什么吗？`,
        },
        hourCount > 1 && {
          hook: '你的念头，有自己偏爱的时刻。',
          highlight: `${Number(hour)} 点到 ${Number(hour) + 1} 点`,
          reflection: `有 ${hourCount} 条笔记写在这一个小时里。也许值得把它留给自己。`,
        },
        streak.length > 2 && {
          hook: '有一段日子，你一天也没有落下。',
          highlight: `连续 ${streak.length} 天`,
          reflection: `从 ${dayText(streak.from)}到 ${dayText(streak.to)}，每天都有新的笔记。`,
        },
        pause.length > 6 && {
          hook: '你也停下来过，然后又回来了。',
          highlight: `安静了 ${pause.length} 天`,
          reflection: `${dayText(pause.from)}之后，下一条笔记写在 ${dayText(pause.to)}。重新开始，也是坚持的一部分。`,
        },
        tagCount > 1 && {
          hook: '有一个标签，你一次次回到它。',
          highlight: `#${tag.replaceAll('&amp;', '&')}`,
          reflection: `它出现在 ${tagCount} 条笔记里。把它们连起来读，也许能看见一条线索。`,
        },
        longest && {
          hook: '有一件事，你写得最久。',
          highlight: `${longest.length} 字`,
          reflection: `这一年最长的笔记写在 ${dayText(longest.time)}。`,
        },
      ]
      return surprises.filter((surprise): surprise is Surprise => Boolean(surprise))
    },
  }
}
