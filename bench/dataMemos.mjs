// Memos as people write them: half are short, half are Chinese, some carry tags.
const HAN =
  '今天我们开始新的一年工作计划需要认真思考每件小事时间过得很快学习读书写字朋友家人吃饭旅行电影音乐天气变化城市生活'
const WORDS =
  'the morning coffee plan for next week reading notes about a small garden and long walks with friends call back later'.split(
    ' ',
  )
const TAGS = ['work', 'work/plan', 'reading', 'ideas', 'family', 'travel/2024', '日记', '工作']

/** The same numbers on every run. */
function chances(seed) {
  // The state stays between 1 and 2147483646, so the result lies strictly between 0 and 1, and the
  // product is small enough to be exact. A seed of 0 would yield zeros forever.
  return () => (seed = (seed * 16807) % 2147483647) / 2147483647
}

export function makeMemos(count) {
  const chance = chances(7)
  const oneOf = (list) => list[Math.floor(chance() * list.length)]
  const start = Date.UTC(2014, 0, 1) / 1000
  const step = (Date.UTC(2026, 0, 1) / 1000 - start) / count
  return Array.from({ length: count }, (_, index) => {
    // Every draw moves the one sequence on, so an added or removed call to chance changes all
    // memos after it. Half get 20 to 120 characters, the others up to 2000.
    const length = chance() < 0.5 ? 20 + chance() * 100 : 120 + chance() * 1880
    const isChinese = index % 2 === 0
    let text = chance() < 0.02 ? (isChinese ? '会议' : 'meeting ') : ''
    while (text.length < length) text += isChinese ? oneOf(HAN) : `${oneOf(WORDS)} `
    const tag = chance() < 0.4 ? `#${oneOf(TAGS)} ` : ''
    return { content: `<p>${tag}${text.trim()}</p>`, created_at: Math.floor(start + index * step) }
  })
}
