/** Ready-made prompts for the agent. They are Chinese in every language, like the phrases of its skills. */

export interface AgentPlay {
  /** Unique in the whole wall. */
  id: string
  /** 「…」 marks what the user fills in. */
  prompt: string
}

/**
 * The fields are plain strings, so the compiler can't catch a misspelt icon or a repeated id;
 * whoever adds a category has to check both.
 */
export interface AgentPlayCategory {
  /**
   * Differs from the id of every other category in the list below.
   */
  id: string
  /**
   * The names come in several styles, such as 'agentVoiceWrite', 'BookOpenIcon' and 'icon-link',
   * so copy one exactly as it is registered.
   */
  icon: string
  /**
   * Literal Chinese text, as is the description, and not a key for translate, so a change of
   * language leaves it as it stands.
   */
  title: string
  description: string
  /**
   * Keeps the order in which the prompts are written.
   */
  items: AgentPlay[]
}

/**
 * Turns { 'small-win': '…' } into [{ id: 'small-win', prompt: '…' }]. Keys keep their written
 * order only while they don't look like whole numbers: a key such as '7' would jump to the front.
 * Writing ids as keys also rules out a repeat inside one category, but nothing compares ids across
 * categories.
 */
const plays = (prompts: Record<string, string>): AgentPlay[] =>
  Object.entries(prompts).map(([id, prompt]) => ({ id, prompt }))

/**
 * An id has to be unique across all categories because usePromptCopy remembers a copied play by
 * its id alone; two plays with the same id would both count as copied. The prompt is copied word
 * for word, 「…」 included, so it must read well before the user fills it in. The readonly type
 * guards the outer list, not the items inside it.
 */
export const PLAY_WALL_CATEGORIES: readonly AgentPlayCategory[] = [
  {
    id: 'start',
    icon: 'agentAiSidebar',
    title: '开始使用',
    description: '先打个招呼，看看它能做什么。',
    items: plays({
      'name-agent': '读读我的笔记，给你自己起个名字，再告诉我为什么。',
      'what-can-you-do': '你能帮我做什么？用我的笔记举三个例子。',
    }),
  },
  {
    id: 'self',
    icon: 'agentVoiceMemory',
    title: '认识自己',
    description: '写了这么久，笔记里藏着你没留意的自己。',
    items: plays({
      'ten-questions': '根据我的笔记，问我十个我一直没有正面回答的问题。',
      'year-keywords': '用五个关键词概括我的这一年，每个词配一句我的原话。',
      'recent-pattern': '最近一个月，我反复在想的是哪件事？',
      'three-month-change': '和三个月前相比，我在意的东西变了什么？',
      'year-change': '找一个我去年深信、今年已经不再提起的观点。',
      'weekly-pattern': '我在一周里的哪天最有精神，哪天最低落？',
      'blind-spot': '有什么事，我写了很多次，却从没写过自己的责任？',
      'awakening-questions': '问我三个会让我愣一下的问题，一次只问一个。',
    }),
  },
  {
    id: 'reminders',
    icon: 'CalendarClockIcon',
    title: '定时提醒',
    description: '说一次，它就按时来找你。',
    items: plays({
      'daily-question': '每天晚上 9 点提醒我回答一个问题：今天哪一刻最像我自己？',
      'daily-walk': '每天早上 8 点提醒我做一次「昨日回声」，重访一条旧笔记。',
      'weekly-review': '每周日晚上 8 点提醒我回顾这一周：留下什么，放下什么。',
    }),
  },
  {
    id: 'books',
    icon: 'BookOpenIcon',
    title: '管理书单',
    description: '读过的、想读的、读到一半的，都理一理。',
    items: plays({
      'book-count': '我的笔记里一共提到过哪些书？按年份列出来。',
      'reading-preference': '从我的摘抄看，我容易被什么样的书打动？',
      'unfinished-books': '哪些书我开了头就没有下文？哪本值得捡起来？',
      'shelf-recommendation': '从我说过想读的书里，挑一本最适合这个月读的。',
      'one-book': '如果只能留下一本书，我的笔记会替我选哪本？',
    }),
  },
  {
    id: 'coread',
    icon: 'icon-link',
    title: '一起共读',
    description: '发来一篇文章，和你自己的想法对照着读。',
    items: plays({
      'read-together': '和我一起读这篇文章，指出它和我的哪些笔记说的是一回事。',
      'opposite-view': '这篇文章里，有哪些观点和我写过的正好相反？',
      'explain-in-context': '用我经历过的事，解释这篇文章最难懂的那个概念。',
      'save-or-not': '这篇文章对我有新东西吗？有的话，只告诉我那一点。',
    }),
  },
  {
    id: 'daily',
    icon: 'agentVoiceWrite',
    title: '日常记录',
    description: '把对话当成随手记的入口。',
    items: plays({
      'summarize-today': '把我今天记下的东西理成三句话。',
      'default-tag': '以后替我保存的笔记，都加上标签 #随手记。',
      'after-work': '我下班了，问我三个小问题，帮我把今天收个尾。',
      'project-timeline': '把「项目名」的相关笔记排成一条时间线，标出转折点。',
    }),
  },
  {
    id: 'life',
    icon: 'compass',
    title: '解决生活问题',
    description: '办法常常已经写在你自己的笔记里。',
    items: plays({
      'work-pain': '工作里最消耗我的是什么？我试过的办法里，哪个有用？',
      sleep: '我睡得好和睡不好的日子，白天有什么不同？',
      direction: '我有点迷茫，找找我做哪些事的时候忘了时间。',
      'known-answer': '关于「正在纠结的事」，我是不是其实早有答案？',
    }),
  },
  {
    id: 'cheer',
    icon: 'heart',
    title: '情绪加油',
    description: '用你自己做到过的事，给你打气。',
    items: plays({
      'small-win': '找三件我做成了、却没当回事的小事。',
      support: '今天很难熬，告诉我上一次我是怎么走出来的。',
      'claim-it': '认真夸我一次，每一句都要有笔记作证。',
    }),
  },
  {
    id: 'create',
    icon: 'edit',
    title: '创作与输出',
    description: '让零散的笔记长成一篇东西。',
    items: plays({
      article: '用我关于「主题」的笔记搭一篇文章的初稿，保留我的原话。',
      topics: '从我的笔记里找五个素材已经够用的选题。',
      'story-explain': '用我的一段亲身经历，向「读者」讲明白「一个道理」。',
    }),
  },
  {
    id: 'work',
    icon: 'briefcase',
    title: '成为工作搭子',
    description: '盯待办、打底稿、挑毛病。',
    items: plays({
      'task-board': '把我这两周提到的待办分成：没开始、进行中、已完成。',
      'task-check': '有哪些事我说了要做，后来再也没有提起？',
      speech: '用我的口吻写一段三分钟的发言，听众是「谁」，目的是「什么」。',
      proofread: '帮我校对接下来这段话，只改错处，不改我的语气。',
    }),
  },
  {
    id: 'fun',
    icon: 'bubble',
    title: '好玩的探索',
    description: '换个不正经的角度，看看自己。',
    items: plays({
      drink: '如果我是一杯饮料，配方是什么？',
      'book-character': '我最像哪本小说里的哪个配角？',
      'ancient-role': '把我放回一千年前，我会靠什么谋生？',
      haiku: '把我的这一周写成一首俳句。',
      standup: '拿我立过又倒了的目标，写一段一分钟的脱口秀。',
      animal: '像纪录片旁白那样，把我当作一种动物来介绍。',
      plant: '如果我是一株植物，写一份我的养护说明。',
      'sharp-review': '毒舌点评我最近的笔记，最后留一句真心话。',
    }),
  },
]
