import type { AnnualReport } from '@common/service/annualReport'
import { simulatedLine } from '../simulation/ai'
import { anyOf, type Reader } from './yearMemo'

const SELF = anyOf('我 自己', 'I my me myself')
const FEELING = anyOf(
  '开心 难过 喜欢 感动 焦虑 害怕 幸福 生气 想念 感觉 心情',
  'happy sad love feel felt afraid anxious angry miss glad worry',
)
const REASONING = anyOf(
  '因为 所以 原因 方法 问题 分析 结论 如果 因此 逻辑',
  'because therefore reason method problem analysis conclusion if cause why',
)
/** From this many characters on, a memo is more than a passing thought. */
const LONG_MEMO = 140

/** Four letters, each decided by a count that is told with it. */
export function personaReader(): Reader<AnnualReport['report_data']['persona']> {
  const count = { all: 0, self: 0, feeling: 0, reasoning: 0, ordered: 0, long: 0 }
  return {
    read({ text, content, tags, length }) {
      count.all++
      if (SELF.test(text)) count.self++
      if (FEELING.test(text)) count.feeling++
      if (REASONING.test(text)) count.reasoning++
      if (tags.length > 0 || content.includes('<li')) count.ordered++
      if (length >= LONG_MEMO) count.long++
    },
    result() {
      const { all, self, feeling, reasoning, ordered, long } = count
      return {
        code: [
          self >= all / 3 ? 'I' : 'O',
          feeling > reasoning ? 'E' : 'R',
          ordered >= all / 2 ? 'S' : 'L',
          long >= all / 3 ? 'D' : 'F',
        ].join(''),
        evidences: [
          `${all} 条笔记里，有 ${self} 条写到了你自己。`,
          `${feeling} 条用了表达感受的词，${reasoning} 条用了分析推理的词。`,
          `${ordered} 条带着标签或列表。`,
          `${long} 条写到了 ${LONG_MEMO} 字或更长。`,
          simulatedLine('zh'),
        ],
      }
    },
  }
}
