/** What the agent can do by itself. The service knows each skill by its Chinese phrase, in every language. */

export interface AgentSkill {
  /**
   * Unique in the list below. It cannot be compared directly with a task's builtin_key: the same
   * idea is "kovra-on-this-day" here and "on_this_day" there.
   */
  skill_id: string
  /**
   * Not to be sent in place of trigger_phrase: the two differ for "kovra-book-match" and
   * "kovra-curate".
   */
  display_name: string
  /** One short line, for menus. */
  menu_description: string
  description: string
  /** Starts the skill when it is sent. What stands in 《》 is for the user to fill in. */
  trigger_phrase: string
  /** The name of its icon. */
  icon: string
  /**
   * A CSS value in var() form, so it works only where CSS is read and follows what the page
   * defines for that property.
   */
  accent: string
  /** Pickers do not list it. */
  hidden?: boolean
}

/**
 * Holds texts only; a task has no phrase, icon or colour of its own.
 */
export interface BuiltinCronTask {
  builtin_key: string
  display_name: string
  description: string
}

/**
 * Stays inside this module: others get the list through VISIBLE_SKILLS, in the order written here.
 */
const BUILTIN_SKILLS: readonly AgentSkill[] = [
  {
    skill_id: 'kovra-replay',
    display_name: '昨日回声',
    menu_description: '找两条旧笔记之间的矛盾',
    description: '翻一条过去的笔记，找出它和另一条笔记对不上的地方，留一个真问题',
    trigger_phrase: '昨日回声',
    icon: 'MessageCircleReplyIcon',
    accent: 'var(--general-theme-primary)',
  },
  {
    skill_id: 'kovra-dreaming',
    display_name: '昨天的梦',
    menu_description: '从你的笔记里冒出一个好奇',
    description: '从你的笔记和记忆里冒出一个好奇，可答可不答',
    trigger_phrase: '昨天的梦',
    icon: 'MoonStarIcon',
    accent: 'var(--general-blue-primary)',
  },
  {
    skill_id: 'kovra-on-this-day',
    display_name: '那年今日',
    menu_description: '往年今天的笔记，对照现在',
    description: '把过去同一天的笔记和近期记录放在一起，让你自己对照',
    trigger_phrase: '那年今日',
    icon: 'CalendarClockIcon',
    accent: 'var(--general-brown-primary)',
  },
  {
    skill_id: 'kovra-knowledge-extend',
    display_name: '每日新知',
    menu_description: '从你写过的点延伸一条新知',
    description: '从你写过的一个点，延伸出一条没记过的新知识',
    trigger_phrase: '每日新知',
    icon: 'OrbitIcon',
    accent: 'var(--general-blue-primary)',
  },
  {
    skill_id: 'kovra-motivation',
    display_name: '幸福灵药',
    menu_description: '把近期所想炼成一句话',
    description: '把最近在想的事，炼成一句不鸡汤的重新框定',
    trigger_phrase: '幸福灵药',
    icon: 'PillIcon',
    accent: 'var(--general-theme-primary)',
  },
  {
    skill_id: 'kovra-behavior-insight',
    display_name: '行为洞察',
    menu_description: '找出你反复出现的习惯反应',
    description: '从最近的笔记里，找出一个反复出现的习惯反应',
    trigger_phrase: '行为洞察',
    icon: 'ScanSearchIcon',
    accent: 'var(--general-gray-primary)',
  },
  {
    skill_id: 'kovra-book-match',
    display_name: '书镜',
    menu_description: '用你的笔记照一照想读的书',
    description: '拿一本你想读的书，照一照你已有的思考走到了哪',
    trigger_phrase: '书镜《填写你想读的书名》',
    icon: 'BookOpenIcon',
    accent: 'var(--general-brown-primary)',
  },
  {
    skill_id: 'kovra-curate',
    display_name: '推荐点东西',
    menu_description: '按你的偏好推荐 3 个内容',
    description: '基于你的笔记和偏好，推荐 3 个真正接得上的内容',
    trigger_phrase: '基于你对我的了解，给我推荐点东西',
    icon: 'WandSparklesIcon',
    accent: 'var(--general-theme-primary)',
    hidden: true,
  },
]

/**
 * Computed once, when the module loads. An entry without the hidden field counts as visible, so of
 * the eight skills seven remain and "kovra-curate" drops out.
 */
export const VISIBLE_SKILLS = BUILTIN_SKILLS.filter(({ hidden }) => !hidden)

/**
 * Each task shares its display_name with a skill above, yet nothing links the two lists. A name
 * changed in one must be changed in the other by hand. The descriptions may differ on purpose or
 * not: those of "replay" and "on_this_day" are not the same as their skills'.
 */
export const BUILTIN_CRON_TASKS: readonly BuiltinCronTask[] = [
  {
    builtin_key: 'replay',
    display_name: '昨日回声',
    description: '翻一条过去的笔记，找出它和另一条笔记对不上的地方',
  },
  {
    builtin_key: 'knowledge_extend',
    display_name: '每日新知',
    description: '从你写过的一个点，延伸出一条没记过的新知识',
  },
  {
    builtin_key: 'on_this_day',
    display_name: '那年今日',
    description: '翻出往年今天写过的笔记，和现在对照着看',
  },
  {
    builtin_key: 'motivation',
    display_name: '幸福灵药',
    description: '把最近在想的事，炼成一句不鸡汤的重新框定',
  },
  {
    builtin_key: 'dreaming',
    display_name: '昨天的梦',
    description: '从你的笔记和记忆里冒出一个好奇，可答可不答',
  },
]
