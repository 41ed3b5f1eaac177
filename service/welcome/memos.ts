/*
 * Holds the memos that a new account to try is filled with, as one ordered list for each language.
 * Content is a function, not finished HTML, because a link needs the address of an earlier memo,
 * which exists only once that memo is stored. The helpers build the HTML, and the lists are then
 * put together from memos written here, a pinned greeting and the notebook, all moved below one
 * tag. Positions in the final list matter, since links count them.
 */
import type { Language } from '@common/texts/define'
import { NOTEBOOK } from './notebook'

/** A memo that shows something to who opens the client for the first time. */
export interface WelcomeMemo {
  /** HTML as the editor writes it. `linkTo` gives the address of an earlier memo, counted from 0. */
  content: (linkTo: (index: number) => string) => string
  /** A date, "YYYY-MM-DD", or a number of days ago. */
  day: string | number
  /** Time of the day, "HH:mm"; the present one when absent. */
  at?: string
  /**
   * The picture becomes a file of the memo. The content holds no trace of it.
   */
  hasPicture?: boolean
  isPinned?: boolean
}

/**
 * Lines go in unescaped, so markup in them works, and a literal less-than sign has to be written
 * as an entity.
 */
const paragraphs = (...lines: string[]) => lines.map((line) => `<p>${line}</p>`).join('')

const list = (layout: 'bullet' | 'ordered', ...items: string[]) => {
  const [start, end] = layout === 'bullet' ? ['ul', 'ul'] : ['ol', 'ol']
  // Counts from 1 where the index counts from 0: the first item gets "1.". Bullets carry no
  // marker.
  const marker = (index: number) => (layout === 'ordered' ? ` data-list-marker="${index + 1}."` : '')
  const lines = items.map((item, index) => `<li${marker(index)}><p>${item}</p></li>`)
  return `<${start} data-list-layout="${layout}">${lines.join('')}</${end}>`
}

const chinese: WelcomeMemo[] = [
  {
    day: 6,
    at: '21:40',
    content: () =>
      paragraphs(
        '#读书/随笔',
        '<mark>记下来的想法，才有机会长大。</mark>',
        '用荧光笔标出的句子，以后一眼就能找到。',
      ),
  },
  {
    day: 4,
    at: '07:15',
    hasPicture: true,
    content: () => paragraphs('#散步 清晨的山，雾还没散。', '图片可以直接粘贴或拖进来。'),
  },
  {
    day: 2,
    at: '12:30',
    content: () =>
      paragraphs('#生活/清单 周末要做的事') +
      list('ordered', '给阳台的薄荷浇水', '去图书馆还书', '给妈妈打电话') +
      paragraphs('标签里的 / 会分出层级，侧边栏里看得到。'),
  },
  {
    day: 1,
    at: '18:05',
    // Index 0 is the memo with the highlighted sentence. It has to stay the first of the final
    // list, or this link leads elsewhere.
    content: (linkTo) =>
      paragraphs(
        '#读书/随笔 又想起前几天摘的那句话：',
        linkTo(0),
        '一条笔记可以链接到另一条，两边都能看到对方。',
      ),
  },
]

/**
 * Its last memo links to index 0 too, so the reading memo has to come first here as well.
 */
const english: WelcomeMemo[] = [
  {
    day: 6,
    at: '21:40',
    content: () =>
      paragraphs(
        '#reading/notes',
        '<mark>A thought that is written down gets a chance to grow.</mark>',
        'What you highlight is found again at a glance.',
      ),
  },
  {
    day: 4,
    at: '07:15',
    hasPicture: true,
    content: () =>
      paragraphs(
        '#walks Early in the hills, before the mist was gone.',
        'Paste a picture or drop it on the editor.',
      ),
  },
  {
    day: 2,
    at: '12:30',
    content: () =>
      paragraphs('#home/lists For the weekend') +
      list('ordered', 'Water the mint on the balcony', 'Return the library books', 'Call mum') +
      paragraphs('A / in a tag makes levels. The sidebar shows them as a tree.'),
  },
  {
    day: 1,
    at: '18:05',
    content: (linkTo) =>
      paragraphs(
        '#reading/notes That line from the other day again:',
        linkTo(0),
        'One memo can link to another, and each shows the other.',
      ),
  },
]

/**
 * Without a time of day it gets the present moment, and no other memo can be later. The greeting
 * has to begin with its tag: only the first # of the content is moved below the common tag, so
 * "#welcome" becomes "#samples/welcome" while the #tag in a hint stays as it is.
 */
const welcome = (greeting: string, ...hints: string[]): WelcomeMemo => ({
  day: 0,
  isPinned: true,
  content: () => paragraphs(greeting) + list('bullet', ...hints),
})

/** Each line is a paragraph, and lines that begin with a dash are a list. */
const toHtml = (text: string) =>
  text
    .split(/\n(?!- )/)
    .map((block) => block.split('\n- '))
    .map(([line = '', ...items]) => paragraphs(line) + (items.length > 0 ? list('bullet', ...items) : ''))
    .join('')

/** All of them lie below one tag. Deleting that one with its memos leaves an empty account. */
const below = (tag: string, memos: readonly WelcomeMemo[]): WelcomeMemo[] =>
  memos.map((memo) => ({ ...memo, content: (linkTo) => memo.content(linkTo).replace('#', `#${tag}/`) }))

/**
 * Both Chinese lists share these memos and the notebook's third column. Only the greeting differs.
 */
const inChinese = (greeting: WelcomeMemo) =>
  below('示例', [
    ...chinese,
    greeting,
    ...NOTEBOOK.map(([day, at, text]) => ({ day, at, content: () => toHtml(text) })),
  ])

/**
 * The last hint of each greeting names the common tag, so the two have to change together.
 */
export const WELCOME_MEMOS: Record<Language, WelcomeMemo[]> = {
  zh: inChinese(
    welcome(
      '#欢迎 这里是你的试用账号，随便写。',
      '在上面的输入框里写下第一条笔记，用 <strong>#标签</strong> 归类',
      '没有网络也能写，数据都在你自己的电脑上',
      '想正式开始：退出登录，再注册自己的账号，它从空白开始',
      '或者删除标签「示例」和它的笔记，留在这里继续写',
    ),
  ),
  'zh-TW': inChinese(
    welcome(
      '#歡迎 這裡是你的試用帳號，隨便寫。',
      '在上面的輸入框裡寫下第一則筆記，用 <strong>#標籤</strong> 歸類',
      '沒有網路也能寫，資料都在你自己的電腦上',
      '想正式開始：登出，再註冊自己的帳號，它從空白開始',
      '或者刪除標籤「示例」和它的筆記，留在這裡繼續寫',
    ),
  ),
  en: below('samples', [
    ...english,
    welcome(
      '#welcome This account is yours to try. Write whatever you like.',
      'Write your first memo in the box above, and sort it with a <strong>#tag</strong>',
      'It works without a connection, and everything stays on your own computer',
      'For your own notes, log out and sign up: an account of your own begins empty',
      'Or delete the tag “samples” with its notes, and go on here',
    ),
    ...NOTEBOOK.map(([day, at, , text]) => ({ day, at, content: () => toHtml(text) })),
  ]),
}
