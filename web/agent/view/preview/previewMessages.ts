/** A conversation that shows every state of an answer without a running agent. */
import { getMemoUrl } from '@common/pages/memoAddress'
import { type AgentActivity, type AgentMessage, createMessage } from '../../messages/message'

export const PREVIEW_SLUG = 'demo_memo'
const previewMemoUrl = getMemoUrl(PREVIEW_SLUG)

const MARKDOWN_SAMPLE = `# 一级标题
## 1. 二级标题
### 三级标题
#### 四级标题
##### 五级标题
###### 六级标题

**粗体**、*斜体*、~~删除线~~、\`行内代码\`、==高亮==、<mark>标记</mark>、<u>下划线</u>、**<u>==叠在一起==</u>**

> 引用的一段话

- 列表
  1. 嵌套的编号
  2. 第二项
- [x] 做完的事
- [ ] 没做的事

[一条笔记](${previewMemoUrl})、${previewMemoUrl} 、[外部网页](https://pages.example/a)、https://pages.example/b

---

\`\`\`ts
const answer = await ask('tea')
\`\`\`

| 左 | 中 | 右 |
|:--|:-:|--:|
| 茶 | 咖啡 | 12 |

![图标](icons/icon.png)`

type Step = [
  name: string,
  status?: AgentActivity['status'],
  resultCount?: number,
  args?: AgentActivity['args'],
]

const THOUGHT: Step = ['']
const THINKING: Step = ['', 'in_progress']
const searched = (count: number): Step => ['memo_search', 'completed', count, { keywords: '产品规划' }]
const searching = (keywords: string): Step => ['memo_search', 'in_progress', 0, { keywords }]
const afterMuchWork = (last: Step): Step[] => [
  THOUGHT,
  ['skill_load', 'completed', 0, { skill: 'kovra-replay' }],
  searched(12),
  ['memo_batch_get', 'completed', 3],
  ...['web_search', 'web_fetch', 'memory_search', 'memory_add'].map((name): Step => [name]),
  last,
]

const STEPS: Record<string, Step[]> = {
  pure_reasoning: [THOUGHT],
  thinking: [THINKING],
  reasoning: [THOUGHT, searching('产品规划')],
  speaking: [THOUGHT],
  operating: [THOUGHT, ['memo_create', 'in_progress']],
  unknown: [THOUGHT, ['future_tool', 'in_progress']],
  compose: [THOUGHT, searched(20), ['memo_batch_get', 'in_progress']],
  compose_zero: [THOUGHT, searched(0), searching('路线图')],
  settle: [THOUGHT, searched(12)],
  stopped: afterMuchWork(['memo_search', 'canceled']),
  text: afterMuchWork(THINKING),
  interim: [['memory_load'], searched(3)],
  interim_live: [['memory_load'], searching('产品规划')],
}

const buildPreviewActivities = (activity: string): AgentActivity[] =>
  (STEPS[activity] ?? afterMuchWork(searched(0))).map(
    ([name, status = 'completed', resultCount = 0, args], place) => ({
      id: `preview-step-${place}`,
      kind: name ? 'tool' : 'reasoning',
      name,
      status,
      resultCount,
      args,
    }),
  )

const OWN_WORDS: Record<string, string> = {
  stopped: '我翻到几条相关的笔记，先说第一条',
  pure_reasoning: '想好了：先做最小的那一步。',
  text: '先说已经找到的部分。',
  interim: '我是你的笔记伙伴，你可以叫我阿简。',
}

export function previewMessages(activity: string): AgentMessage[] {
  const isIntro = activity.startsWith('interim')
  const isOver = ['completed', 'pure_reasoning', 'interim'].includes(activity)
  const interimSegments = isIntro ? ['你好呀。\n\n', '我先看看你都记了些什么。\n\n'] : []
  const hasSample = !isIntro && !['pure_reasoning', 'settle'].includes(activity)
  return [
    createMessage({
      id: 'preview-user',
      role: 'user',
      text: isIntro ? '/intro' : `${previewMemoUrl} 测试一下思考、工具调用和 Markdown`,
    }),
    createMessage({
      id: 'preview-activities',
      role: 'assistant',
      responseId: 'preview',
      status: activity === 'stopped' ? 'canceled' : isOver ? 'completed' : 'in_progress',
      text:
        interimSegments.join('') +
        [OWN_WORDS[activity], hasSample && MARKDOWN_SAMPLE].filter(Boolean).join('\n\n'),
      interimSegments,
      activities: buildPreviewActivities(activity),
    }),
  ]
}
