/** The play wall of the help page. It is Chinese in every language. */
import { VISIBLE_SKILLS } from '@web/agent'
import { MEMORY_WALK_PROMPT } from './memoryWalkPrompt'

/**
 * `text` is the one required property, and its presence is what tells a card from the other items.
 * `promptOf` turns a card into what is copied and counted.
 */
export interface HelpCard {
  /**
   * Also what is copied and counted, unless `copy` or `track` says otherwise.
   */
  text: string
  /**
   * For display alone: `promptOf` does not pass it on.
   */
  isNew?: boolean
  subtitle?: string
  /** Copied in place of the text. */
  copy?: string
  /** Counted under this name in place of what is copied. */
  track?: string
  /** It tells something, and is not copied. */
  isNote?: boolean
}
/**
 * There is no `kind` to tell these apart: `HELP_PROMPTS` takes whatever has a `text` key for a
 * card. A group or a quote must therefore never get one, or it would be offered as a prompt.
 */
export type HelpItem = HelpCard | { group: string } | { quote: string }

/**
 * The items form one flat list. A group does not contain its cards; it stands before them, so
 * moving a card past a group moves it into another.
 */
export interface HelpSection {
  /**
   * Sent with each counted copy as `section_id`, so a changed id is counted as a different
   * section.
   */
  id: string
  title: string
  desc: string
  /**
   * Their order is also the order of the section's prompts in `HELP_PROMPTS`.
   */
  items: HelpItem[]
  /**
   * Belongs to the section as a whole. A quote that has its place between cards is an item
   * instead.
   */
  quote?: string
}

/**
 * For cards that are nothing but their text: it is shown, copied and counted alike, so rewording
 * one also changes the name it is counted under.
 */
const cards = (...texts: string[]): HelpCard[] => texts.map((text) => ({ text }))
const newCards = (...texts: string[]): HelpCard[] => texts.map((text) => ({ text, isNew: true }))

/**
 * `prompt` can be copied like a card's text, and comes first in `HELP_PROMPTS`. The other texts
 * are not prompts.
 */
export const AGENT_HELP_HERO = {
  kicker: '从一句话开始',
  title: '它读过你的笔记，接下来聊点什么？',
  desc: '下面每张卡片都是一句可以直接发给 Agent 的话，点一下就复制。',
  prompt: '读读我的笔记，给你自己起个名字，再告诉我为什么',
  note: '起好名字后，可以在微信里点它的头像，把备注也改成这个名字。',
}

/**
 * The first section is made from the visible skills when this module loads: its cards show and
 * count a skill's name but copy its trigger phrase. In the other sections a card with its own
 * `copy` and no `track` is counted under the whole copied text.
 */
export const AGENT_HELP_SECTIONS: readonly HelpSection[] = [
  {
    id: 'spells',
    title: '几个口令',
    desc: '发出这几个字，它就知道该做什么。',
    items: VISIBLE_SKILLS.map((skill) => ({
      text: skill.display_name,
      subtitle: skill.description,
      copy: skill.trigger_phrase,
      track: skill.display_name,
    })),
  },
  {
    id: 'self',
    title: '认识自己',
    desc: '写的时候只看得见一条，连起来才看得见自己。',
    items: [
      {
        text: '8 步记忆漫步',
        isNew: true,
        subtitle: '把【？】换成你的起点，看看八步之后会走到哪里',
        copy: MEMORY_WALK_PROMPT,
        track: '8 步记忆漫步',
      },
      {
        text: '十个问题',
        subtitle: '一次一个，答完再问下一个',
        copy: '根据我的笔记，问我十个我一直没有正面回答的问题。一次只问一个，等我答完再继续。',
      },
      {
        text: '我的使用说明书',
        isNew: true,
        subtitle: '可以发给新同事的那种',
        copy: '根据我的笔记，写一份我的使用说明书：什么让我来劲，什么让我熄火，出了故障怎么修。每一条附一句我的原话。',
      },
      {
        text: '让一年前的我来采访今天的我',
        copy: '读一读我一年前这个月的笔记，用那时的我的口吻和心事，向今天的我提五个问题。',
      },
      ...newCards(
        '我嘴上说重要的事，和我真正花时间写的事，差在哪里？',
        '找一句我写下时没在意、现在看很要紧的话',
        '我的笔记里出现最多的人是谁？我写到这个人时是什么语气？',
      ),
      ...cards(
        '用五个关键词概括我的这一年，每个词配一句我的原话',
        '最近一个月，我反复在想的是哪件事？',
        '和三个月前相比，我在意的东西变了什么？',
        '找一个我去年深信、今年已经不再提起的观点',
        '我在一周里的哪天最有精神，哪天最低落？',
        '有什么事，我写了很多次，却从没写过自己的责任？',
        '我做重要决定之前，通常会先写些什么？',
      ),
    ],
    quote: '它只认识笔记里的你。觉得说得不对，就告诉它哪里不对，那往往是更值得聊的地方。',
  },
  {
    id: 'cron',
    title: '定时提醒',
    desc: '说清时间和要做的事，它就按时来找你。',
    items: [
      { text: '每天晚上 9 点提醒我回答：今天哪一刻最像我自己？', subtitle: '一天一问，攒一个月再回头看' },
      { text: '每天早上 8 点提醒我看看「那年今日」', subtitle: '通勤路上，见一见往年的自己' },
      { text: '每周日晚上 8 点提醒我回顾这一周', subtitle: '留下什么，放下什么' },
      { text: '每周五下午 5 点提醒我记下本周做成的三件事', subtitle: '写总结的时候会感谢自己' },
    ],
  },
  {
    id: 'books',
    title: '管理书单',
    desc: '读过的、想读的、读到一半的，都在笔记里。',
    items: [
      ...cards(
        '我的笔记里一共提到过哪些书？按年份列出来',
        '从我的摘抄看，我容易被什么样的书打动？',
        '哪些书我开了头就没有下文？哪本值得捡起来？',
        '从我说过想读的书里，挑一本最适合这个月读的',
        '如果只能留下一本书，我的笔记会替我选哪本？',
        '哪本书读完以后，我真的改变了做法？',
      ),
      ...newCards('找两本我读过、观点却互相打架的书，让它们辩一场', '用我的摘抄出五道题，看看我还记得多少'),
    ],
    quote: '记笔记时把书名写在《》里，它会找得更全。',
  },
  {
    id: 'coread',
    title: '和它共读',
    desc: '别人的文章，对照着自己的想法读。',
    items: [
      { text: '先把文章的链接粘贴到对话里，再发下面任意一句。', isNote: true },
      ...cards(
        '这篇文章和我的哪些笔记说的是一回事？',
        '这里面有哪些观点和我写过的正好相反？',
        '用我经历过的事，解释文中最难懂的那个概念',
        '这篇文章对我有新东西吗？有的话，只告诉我那一点',
        '如果我要反驳作者，我的笔记里有什么证据？',
      ),
    ],
    quote: '链接打不开的时候，直接把正文贴给它。',
  },
  {
    id: 'daily',
    title: '日常记录',
    desc: '把对话当成随手记的入口。',
    items: [
      { text: '想存下一句话，就在前面加上「记一下」。', isNote: true },
      { text: '在微信里，走路时发语音也可以。', isNote: true, isNew: true },
      ...cards('把我今天记下的东西理成三句话', '以后替我保存的笔记，都加上标签 #随手记'),
      ...newCards('我下班了，问我三个小问题，帮我把今天收个尾'),
    ],
    quote: '它回答说存好了，才算存好。要紧的内容，回到 kovra 看一眼。',
  },
  {
    id: 'life',
    title: '解决生活问题',
    desc: '办法常常已经写在你自己的笔记里。',
    items: [
      ...cards(
        '工作里最消耗我的是什么？我试过的办法里，哪个有用？',
        '我睡得好和睡不好的日子，白天有什么不同？',
        '我有点迷茫，找找我做哪些事的时候忘了时间',
      ),
      ...newCards('我正在纠结的这件事，是不是其实早有答案？'),
    ],
    quote: '它可以陪你想，但代替不了医生、律师和真正在你身边的人。',
  },
  {
    id: 'cheer',
    title: '情绪加油',
    desc: '用你自己做到过的事，给你打气。',
    items: cards(
      '找三件我做成了、却没当回事的小事',
      '今天很难熬，告诉我上一次我是怎么走出来的',
      '认真夸我一次，每一句都要有笔记作证',
    ),
    quote: '顺利的日子也记一笔，低落的时候才有东西可翻。',
  },
  {
    id: 'create',
    title: '创作与输出',
    desc: '让零散的笔记长成一篇可以发表的东西。',
    items: cards(
      '从我的笔记里找五个素材已经够用的选题',
      '用我关于「主题」的笔记搭一篇文章的初稿，保留我的原话',
      '挑一条我最近的笔记，改成一段两百字以内的分享',
    ),
  },
  {
    id: 'work',
    title: '成为工作搭子',
    desc: '盯待办，也打底稿。',
    items: [
      { group: '跟进任务' },
      ...cards('把我这两周提到的待办分成：没开始、进行中、已完成', '有哪些事我说了要做，后来再也没有提起？'),
      { quote: '做完一件事，随手记一句「做完了」，它才跟得上。' },
      { group: '写发言稿' },
      ...cards(
        '用我的口吻写一段三分钟的发言，听众是「谁」，目的是「什么」',
        '从我的笔记里找一个真实的小故事，给这次发言开头',
      ),
    ],
  },
  {
    id: 'fun',
    title: '好玩的探索',
    desc: '换个不正经的角度，看看自己。',
    items: [
      ...cards(
        '如果我是一杯饮料，配方是什么？',
        '我最像哪本小说里的哪个配角？',
        '把我放回一千年前，我会靠什么谋生？',
        '把我的这一周写成一首俳句',
        '拿我立过又倒了的目标，写一段一分钟的脱口秀',
        '毒舌点评我最近的笔记，最后留一句真心话',
      ),
      ...newCards('把我最近的心情播成一段天气预报'),
      { group: '如果我是动植物' },
      ...cards(
        '像纪录片旁白那样，把我当作一种动物来介绍',
        '如果我是一株植物，写一份我的养护说明',
        '如果我是一只猫，我会怎么评价我的主人？',
        '如果我是一棵树，哪一圈年轮最宽，为什么？',
      ),
      { group: '反过来起名，一句话说完' },
      ...cards(
        '轮到你了：给我起个外号，再说说来历',
        '给我的这一年起一个书名',
        '用一句话向陌生人介绍我，不许提职业',
        '只用我写过的词，给我拼一句座右铭',
      ),
      ...newCards('如果我开一家小店，店名叫什么，门口写哪句话？'),
    ],
  },
]

/**
 * Kept apart from the sections, so none of these lines can become a prompt.
 */
export const AGENT_HELP_FOOTER = {
  cant: [
    '它不识别图片、视频和文件，所以这里都是纯文字的玩法。',
    '没有你的授权，它不会写入笔记，也不会打开提醒。',
    '它不能删除笔记，以免误删。',
  ],
  fine: '每天的 token 有额度；要读很多笔记的问题，会用得多一些。',
}

/** What a card puts on the clipboard, and how that is counted. */
export interface HelpPrompt {
  /**
   * The copied text, which may differ from the one the card shows.
   */
  text: string
  /**
   * What `trackCopy` sends as `prompt`.
   */
  label: string
  /**
   * A section's `id`, or `starter` for the hero's prompt, which belongs to no section.
   */
  sectionId: string
}

/**
 * The defaults build on each other from left to right, so their order matters: `copy` falls back
 * to `text`, then `track` to that result. A card with text A alone gives A, counted as A; with
 * `copy` B it gives B, counted as B; with `track` A as well it gives B, counted as A. An empty
 * string is not replaced, since defaults stand in for undefined alone.
 */
export const promptOf = ({ text, copy = text, track = copy }: HelpCard, sectionId: string): HelpPrompt => ({
  text: copy,
  label: track,
  sectionId,
})

/**
 * Every prompt of the page in one list, the hero's first and then the cards in page order. Groups
 * and quotes have no `text`, and notes are not for copying, so each of them becomes an empty array
 * that `flatMap` drops. The section `work` has seven items, two groups, a quote and four cards,
 * and adds four prompts.
 */
export const HELP_PROMPTS: readonly HelpPrompt[] = [
  promptOf({ text: AGENT_HELP_HERO.prompt }, 'starter'),
  ...AGENT_HELP_SECTIONS.flatMap(({ id, items }) =>
    items.flatMap((item) => ('text' in item && !item.isNote ? [promptOf(item, id)] : [])),
  ),
]
