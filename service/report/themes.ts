import { escapeText } from '@common/memos/markup'
import type { AnnualReport } from '@common/service/annualReport'
import { bestSentence, type Sentence } from './quotes'
import { anyOf, Tally, type Reader } from './yearMemo'

const MOST_THEMES = 5
const MOST_WORDS = 3

/** The themes that clients have a picture for, and the words by which a memo belongs to one. */
const THEMES: Record<string, RegExp> = {
  推进项目: anyOf(
    '项目 工作 会议 上线 需求 团队 同事 客户 产品',
    'project work meeting deadline launch team colleague customer product',
  ),
  钻研新知: anyOf(
    '学习 读书 课程 论文 研究 知识 考试 编程 概念',
    'learn study course research reading lecture exam programming theory',
  ),
  观察世界: anyOf(
    '旅行 城市 新闻 社会 散步 风景 植物 阳台 自然 历史',
    'travel trip city news society walk plant garden balcony nature history',
  ),
  优化系统: anyOf(
    '方法 习惯 效率 流程 计划 清单 复盘 工具',
    'method habit routine workflow plan checklist productivity tool',
  ),
  财富智慧: anyOf(
    '投资 理财 股票 基金 预算 存款 收入 工资 记账',
    'invest investment money stock fund budget saving income salary',
  ),
  关照身体: anyOf(
    '跑步 健身 运动 睡眠 健康 医生 瑜伽 游泳 做饭 饮食',
    'run running gym exercise sleep health doctor yoga swim swimming cook diet',
  ),
  觉察自我: anyOf(
    '焦虑 情绪 心情 反思 内心 冥想 害怕 自己 孤独',
    'anxious anxiety emotion mood feel meditate meditation afraid myself lonely',
  ),
  亲密与人: anyOf(
    '家人 妈妈 爸爸 朋友 孩子 父母 伴侣 女儿 儿子',
    'family mum mom mother dad father friend child children wife husband daughter son',
  ),
  精神食粮: anyOf(
    '电影 音乐 小说 游戏 播客 展览 诗歌 动画',
    'film movie music novel game podcast exhibition poem concert',
  ),
  捕捉灵感: anyOf('灵感 想法 点子 创意 写作 脑洞', 'idea inspiration thought sketch draft imagine'),
}
/** Takes the memos of a year in which no theme was found. */
const LAST_RESORT = '捕捉灵感'

export function themeReader(): Reader<AnnualReport['report_data']['themes']> {
  const themes = Object.entries(THEMES).map(([name, pattern]) => ({
    name,
    pattern,
    count: 0,
    words: new Tally(),
    months: new Tally(),
    quote: null as Sentence | null,
  }))
  let total = 0

  return {
    read(memo) {
      total++
      let sentence: Sentence | null | undefined
      for (const theme of themes) {
        const word = theme.pattern.exec(memo.text)?.[0]
        if (!word) continue
        theme.count++
        theme.words.add(word.toLowerCase())
        theme.months.add(memo.time.slice(5, 7))
        sentence ??= bestSentence(memo)
        if (sentence && sentence.score > (theme.quote?.score ?? -Infinity)) theme.quote = sentence
      }
    },

    result() {
      const found = themes.filter(({ count }) => count > 0).sort((a, b) => b.count - a.count)
      if (found.length === 0)
        return [
          {
            name: LAST_RESORT,
            status: `${total} 条笔记`,
            insight: '<p>这一年的笔记自成一类，没有落进常见的主题。</p>',
          },
        ]
      return found.slice(0, MOST_THEMES).map(({ name, count, words, months, quote }) => {
        const named = words
          .ranking()
          .slice(0, MOST_WORDS)
          .map(([word]) => `「${word}」`)
        return {
          name,
          status: `${count} 条笔记`,
          insight:
            `<p>有 ${months.size} 个月，你写到了${named.join('')}这样的词。</p>` +
            (quote ? `<p><strong>${escapeText(quote.content)}</strong></p>` : ''),
        }
      })
    },
  }
}
