/** Memos of every kind, with pictures drawn on the spot. */
import { getMemoUrl } from '@common/pages/memoAddress'
import { tagsIn } from '@common/memos/tagRule'
import type { MemoFile, MemoRecord } from '@web/data'

/**
 * Taken in turn by the number of the picture: 1 gets the second colour, 8 the last and 9 the first
 * again.
 */
const SKIES = [
  '#f2b5a0',
  '#8fb7d9',
  '#f3d9a4',
  '#9fc3ac',
  '#b9a8d6',
  '#e7a9b4',
  '#a6c8c9',
  '#d8c3a1',
  '#9db0ce',
]

/**
 * Odd numbers give a wide picture, even ones a tall one. `slice` fills the tall one by cropping:
 * at a scale of 1500 / 80 = 18.75 only 64 of the 120 units in width show, from 28 to 92. The sun
 * moves 7 units with each number, so in picture 8 it stands at 86 and is seen, in picture 10 at
 * 100 and is cut off.
 */
const scene = (number: number) => `
<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="${number % 2 ? 800 : 1500}" viewBox="0 0 120 80"
  preserveAspectRatio="xMidYMid slice">
  <rect width="120" height="80" fill="${SKIES[number % SKIES.length]}"/>
  <circle cx="${30 + number * 7}" cy="26" r="8" fill="#fff4dc"/>
  <path d="M0 58 28 34l22 18 18-12 52 26v14H0Z" fill="#5c6f7c"/><path d="M0 68q40-14 120-4v16H0Z" fill="#35474e"/>
</svg>`

/**
 * `changes` come last and can replace every field, but the blob stays the drawn SVG unless `file`
 * is given too, even under a name such as `IMG_1.HEIC`.
 */
export const picture = (number: number, changes: Partial<MemoFile> = {}): MemoFile => ({
  id: 0,
  name: `${number}.svg`,
  type: 'image/svg+xml',
  file: new Blob([scene(number)], { type: 'image/svg+xml' }),
  ...changes,
})
export const pictures = (count: number) => Array.from({ length: count }, (_, index) => picture(index + 1))

/**
 * Counts the memos made so far and gives each its slug and its time, so the order of the calls
 * decides both.
 */
let written = 0
/**
 * Without a zone the text is read as local time, and `toLocaleString` below writes local time
 * again, so the same hour shows in every zone. Seconds, not milliseconds.
 */
const START = Date.parse('2025-06-18T09:42:13') / 1000

function sampleMemo(content: string, changes: Partial<MemoRecord> = {}): MemoRecord {
  // Each memo is 31 hours older than the one made before it: the first is of 18 June, 09:42:13,
  // the second of 17 June, 02:42:13. This must be read before `written++` below, or slug and time
  // would belong to different numbers.
  const created_at_long = START - written * 60 * 60 * 31
  return {
    slug: `sample${written++}`,
    content,
    tags: tagsIn(content),
    created_at: new Date(created_at_long * 1000).toLocaleString('sv-SE'),
    created_at_long,
    updated_at: '2025-06-18 10:05:00',
    deleted_at_long: 0,
    pin: 0,
    ...changes,
  }
}

/**
 * Holds an empty paragraph, a marked phrase and an address with an escaped `&amp;` and a comma
 * right behind it. The words that one sample highlights, `周日` and `train`, stand only in the last
 * two paragraphs with text.
 */
const LONG =
  '<p>#读书 关于注意力，抄三段，也写三句。</p>' +
  '<p>一天里真正属于自己的，不是那几个小时，而是那几个小时里<mark>没有被打断的片刻</mark>。片刻连起来才是时间，散着的只是钟点。</p>' +
  '<p>Attention is not a resource to be spent but a place to be. You do not run out of it; you wander off, and then you have to find the way back.</p>' +
  '<p>所以工具的好坏，要看它把人送回来的速度：打开、写下、合上，中间不问任何问题。</p>' +
  '<p>我自己的三句：早上不看消息；写完再整理；周日把没用的删掉。</p><p></p><p>Written on the train to https://example.com/stations?from=1&amp;to=2, seat 14.</p>'

/**
 * Made before `samples`, which needs both its slug and its record. It is therefore `sample0` and,
 * as the times run backwards, has the latest `created_at` of all.
 */
export const earlier = sampleMemo('<p>访谈提纲第二版，把“你会怎么用”全部换成“上一次是什么时候”</p>')

/**
 * `card` holds settings for the card that are not part of the memo, such as `isRecycled`.
 */
export interface Sample {
  name: string
  memo: MemoRecord
  card?: Record<string, unknown>
}

/**
 * The order matters: slugs and times follow it, and `manyMemos` repeats the first six entries. A
 * new sample is best added behind those, or the long list changes with it.
 */
export const samples: Sample[] = [
  {
    name: 'Tags, a list, a linked memo',
    memo: sampleMemo(
      `<p>#产品/访谈 #ideas 三位用户的共同点 ${getMemoUrl(earlier.slug)}：</p>` +
        '<ul><li><p>都在通勤路上随手记，回家以后才整理</p></li>' +
        '<li><p>标签超过 20 个就记不住了，于是干脆不打</p></li>' +
        '<li><p>I look for notes by <strong>when</strong>, hardly ever by <strong>what</strong></p></li></ul>',
      { linked_memos: [earlier] },
    ),
  },
  {
    name: 'Four pictures, one of them referred to',
    memo: sampleMemo(
      '<p>湖边住了一晚。 <a class="kovra-img-ref" data-seq="1">图1</a> 的光只停了十分钟，谁也没说话。 #生活/旅行</p>',
      { files: pictures(4) },
    ),
  },
  { name: 'Long, folded', memo: sampleMemo(LONG) },
  { name: 'Long, with a hit below the fold', memo: sampleMemo(LONG), card: { highlightWord: '周日 train' } },
  { name: 'Pinned and short', memo: sampleMemo('<p>今天只做一件事。</p>', { pin: 1 }) },
  {
    name: 'Nested lists, marks and links',
    memo: sampleMemo(
      '<ol start="9"><li><p>First <u>underlined</u></p><ul><li><p>inner</p><ul><li><p>innermost</p></li></ul></li></ul></li>' +
        `<li><p>Second, with a memo ${getMemoUrl('nobody')} in it</p></li></ol><p>obsidian://open?vault=a, mail mailto:ana@example.com.</p>` +
        '<p>if a&lt;b &amp;&amp; R&amp;D &gt; 0 #R&amp;D</p>',
    ),
  },
  { name: 'One picture, no text', memo: sampleMemo('<p></p>', { files: pictures(1) }) },
  {
    name: 'Twelve pictures, a video among them, not synced',
    memo: sampleMemo('<p>The whole walk</p>', {
      is_show_cloud: true,
      files: [
        picture(1),
        { id: 0, name: 'a.mp4', type: 'video', seconds: 83, url: 'http://127.0.0.1:1/a.mp4' },
        ...pictures(10),
      ],
    }),
  },
  {
    name: 'A recording and a live photo',
    memo: sampleMemo('<p>Birds at five in the morning</p>', {
      files: [
        picture(3, { name: 'IMG_1.HEIC' }),
        { id: 0, name: 'img_1.mov', type: 'live_photo', url: 'http://127.0.0.1:1/1.mov' },
        { id: 9, name: 'Recording', type: 'recorded', seconds: 12, url: 'http://127.0.0.1:1/1.m4a' },
      ],
    }),
  },
  {
    name: 'Many linked memos',
    memo: sampleMemo('<p>Map of everything</p>', {
      linked_memos: [earlier, earlier, earlier],
      backlinked_memos: [earlier],
    }),
  },
  {
    name: 'A picture that is gone',
    memo: sampleMemo('<p>Lost</p>', {
      files: [{ id: 0, name: 'x.png', type: 'image', url: 'http://127.0.0.1:1/x.png' }],
    }),
  },
  {
    name: 'In the recycle bin',
    memo: sampleMemo('<p>#old Not needed any more</p>', {
      deleted_at: '2025-06-20 08:00:00',
      deleted_at_long: 1,
    }),
    card: { isRecycled: true },
  },
  { name: 'To be selected', memo: sampleMemo('<p>#tag Choose me</p>'), card: { isMultiSelect: true } },
  {
    name: 'Being sorted',
    memo: sampleMemo(
      '<p>One line of</p><p>several, and more text than the line has room for, so that it ends early</p>',
      {
        files: pictures(1),
      },
    ),
    card: { isSort: true },
  },
]

/** Enough for a long list: every text is another. */
export const manyMemos = (count: number): MemoRecord[] =>
  Array.from({ length: count }, (_, number) => {
    // Only content and files are taken over, so neither the highlighted words of the fourth sample
    // nor the pin of the fifth appear here.
    const { memo } = samples[number % 6]!
    // Number 57 repeats the fourth sample and ends in `No. 57 #n/7`. The number makes each text
    // different, while the tags repeat after fifty. The files are shared with the sample, not
    // drawn again.
    return sampleMemo(`${memo.content}<p>No. ${number} #n/${number % 50}</p>`, { files: memo.files })
  })
