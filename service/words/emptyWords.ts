/** Words that say nothing of what a text is about: those of grammar, and those that questions are asked with. */

const listOf = (words: string) => new Set(words.trim().split(/\s+/))

/**
 * Entries are in lower case and a set compares exactly, so a word has to be in lower case before
 * it is looked up. Forms such as "didn" and "isn" are what remains of a contraction cut at its
 * apostrophe.
 */
export const EMPTY_WORDS = listOf(`
  about after again all also am an and any anything are aren as at be because been before being but by can could
  couldn did didn do does doesn doing don during each even ever every for from get got had has hasn have haven having
  he her here hers him his how if in into is isn it its just may me might mine more most much must my myself no nor
  not now of off on once only or other our ours out over own same shall she should shouldn so some something such than
  that the their theirs them then there these they thing things this those through to too under until up us very was
  wasn we were weren what when where whether which while who whom whose why will with would wouldn you your yours
  find show tell please say said write writes wrote written mention mentioned memo memos note notes noted
`)

/**
 * Simplified and traditional forms stand side by side, such as 什么 and 什麼, because nothing here
 * converts one into the other.
 */
export const EMPTY_CHINESE_WORDS = listOf(`
  叫什么 叫什麼 为什么 為什麼 什么 什麼 怎么样 怎麼樣 怎么办 怎麼辦 怎么 怎麼 怎样 怎樣 如何 为何 為何 哪些 哪里 哪裡 哪儿 哪个 哪個
  多少 是否 是不是 有没有 有沒有 能不能 可不可以 关于 關於 有关 有關 相关 相關 请问 請問 帮我 幫我 告诉我 告訴我 找一下 找找
  一下 一些 一个 一個 这个 這個 那个 那個 这些 這些 那些 我们 我們 你们 你們 他们 他們 自己 可以 应该 應該 因为 因為 所以 但是
  如果 已经 已經 曾经 曾經 没有 沒有 时候 時候 笔记 筆記 写过 寫過 写了 寫了 记过 記過 记了 記了 说过 說過 提到
`)

/**
 * A set made from a string takes each character as an entry, so no blanks are needed between them.
 */
export const EMPTY_CHARACTERS = new Set(
  '的了着著过過吗嗎呢吧啊呀么麼我你他她它们們这這那哪谁誰啥是有在和与與及或也都就还還又很把被给給对對从從到为為不没沒个個些一请請找去来來要会會能得地里裡上下中',
)
