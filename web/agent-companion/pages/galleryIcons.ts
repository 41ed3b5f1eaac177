/**
 * Holds the fixed contents of an icon gallery: titled groups, each with a description and its
 * icons. The entries are built by one small helper, which keeps each icon on a line of its own,
 * and `source` tells which set it belongs to. Nothing is fetched or computed, and the order
 * written here is the order in the exported array.
 */
export interface GalleryIcon {
  id: string
  name: string
  source: string
  note: string
}

const PROCESS_SET = '过程图标集 Agent'
const LINE_SET = '线性图标集'

/**
 * Takes its texts by position. All four are strings, so two swapped arguments would still compile.
 */
const icon = (id: string, name: string, source: string, note: string): GalleryIcon => ({
  id,
  name,
  source,
  note,
})

/**
 * The ids are plain strings here, so the compiler doesn't notice one that names no icon.
 */
export const ICON_GROUPS = [
  {
    title: '优先候选',
    description: '最能表达“正在思考”的两个选项。',
    icons: [
      icon('agentAiSidebar', 'AI Agent', 'kovra 侧边栏', '当前默认；产品识别度最高。'),
      icon('agentThinkRunning', 'Sparkles Loading', PROCESS_SET, '动态感更强，但视觉重量稍高。'),
    ],
  },
  {
    title: '思考与工具过程',
    description: '一组 16px 的过程图标，每种操作一个。',
    icons: [
      icon('agentThinkComplete', 'Think Complete', PROCESS_SET, '已完成思考。'),
      icon('agentToolSearch', 'Search', PROCESS_SET, '搜索笔记或资料。'),
      icon('agentToolDocument', 'Document', PROCESS_SET, '阅读或写入笔记。'),
      icon('agentToolFolder', 'Folder', PROCESS_SET, '整理目录或集合。'),
      icon('agentToolWeb', 'Web', PROCESS_SET, '访问外部网页。'),
      icon('agentToolNode', 'Edit', PROCESS_SET, '编辑或执行操作。'),
    ],
  },
  {
    title: '过程话术图标（当前使用）',
    description: '图形和 Agent 说的那句话是同一个意思，按 16px 绘制。',
    icons: [
      icon('agentVoiceThink', 'lightbulb', LINE_SET, '想明白了。'),
      icon('agentVoicePrepare', 'package-open', LINE_SET, '翻翻工具箱（skill_load 等）。'),
      icon('agentVoiceMemoSearch', 'shovel', LINE_SET, '去你笔记堆里刨刨。'),
      icon('agentVoiceMemoRead', 'glasses', LINE_SET, '摊开细看。'),
      icon('agentVoiceWeb', 'binoculars', LINE_SET, '出去打听打听。'),
      icon('agentVoiceMemory', 'brain', LINE_SET, '翻翻我的记忆。'),
      icon('agentVoiceWrite', 'notebook-pen', LINE_SET, '记一笔。'),
      icon('agentVoiceStopped', 'hand', LINE_SET, '收手了。'),
      icon('agentVoiceWork', 'wrench', LINE_SET, '其它工具，捣鼓捣鼓。'),
    ],
  },
  {
    title: '同组导航图标',
    description: '同一组里的导航图标，用来比较整体的线条粗细。',
    icons: [
      icon('agentNewChat', 'New Chat', PROCESS_SET, '新建对话。'),
      icon('agentHistory', 'History', PROCESS_SET, '历史对话。'),
    ],
  },
]
