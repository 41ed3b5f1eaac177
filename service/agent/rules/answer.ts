/** Decides what a question asks for, and answers it. The first rule that fits is taken. */
import { linkedSlugs, memoUrls } from '@common/pages/memoAddress'
import agentTexts from '@common/texts/serviceAgent'
import { keywordsOf } from '../../words'
import { answerWithNewest, answerWithReferences, answerWithSearch } from './lookUp'
import type { Notebook } from './notebook'
import { managesReminders, readReminderWish, type WishedSchedule } from './reminderWish'
import type { Reply } from './reply'
import { skillNamedIn, useSkill } from './skills'

const { texts } = agentTexts

/** What the rules know of the agent, and what they can have it do. */
export interface Agent {
  name: string
  notebook: Notebook
  /** The day of the week where the user is; 0 is Sunday. */
  weekday: number
  rename(name: string): void
  /** Answers when it fires first, on the user's clock, or null when it never would. */
  remind(schedule: WishedSchedule, subject: string): string | null
}

export interface Question {
  text: string
  hasPicture: boolean
  /** What the user said before it in this conversation, the last at the end. */
  earlier: readonly string[]
}

export const LONGEST_NAME = 32

/** A quoted answer stands before the user's own words. */
const QUOTE = /^\[引用: ([^]*?)\](?:\n|$)/
/** What an answer was about, as it says itself: 有 2 条笔记提到了「咖啡」. */
const SUBJECT = /[「"]([^「」"\n]+)[」"]/
const NEW_NAME =
  /(?:叫你|你就叫|你叫|你的名字(?:是|叫)|你改名[叫为為]|\bcall you\b|\byour name is\b|\bname you\b)[\s:：「“"']*([^\n，。！？,.!?」”"']+)/i
const ASKS_FOR_NAME =
  /你叫什[么麼]|叫你什[么麼]|[给給](?:你|自己|你自己)[起取].{0,3}名|你的名字|\byour name\b|\bname yourself\b|\bcall you\b/i
const ASKS_FOR_HELP =
  /^(?:你好|您好|嗨|在[吗嗎]|hi|hello|hey|help|\/intro|\/help)[\s!！。.?？]*$|你(?:能|会|會|可以).{0,3}做.?什[么麼]|你是[谁誰]|what can you do|who are you/i
const ASKS_FOR_PICTURE =
  /(?:看看?|[识識][别別]).{0,4}(?:[图圖]片|照片|[这這][张張][图圖])|\b(?:see|look at|describe) (?:this|the|my|a) (?:picture|photo|image)/i
const ASKS_FOR_WEB =
  /(?:上[网網]|[联聯][网網]|[网網]上)[^，。]{0,3}[搜查找]|https?:\/\/|\b(?:search|browse|look up)\b.*\b(?:the web|the internet|online)\b/i
const ASKS_TO_WRITE =
  /^(?:[请請]?[帮幫]我)?[记記](?:一下|一[笔筆条則]|下)|(?:[写寫](?![过過了])|新建|[创創]建|保存|[删刪]除|修改)(?:[成为為到]|一?[条則个個]|[这這][条則])+[笔筆][记記]|^(?:please |can you )?(?:write|create|save|add|delete|edit)\b.*\b(?:memo|note)\b/i

export function introduce(reply: Reply, { name, notebook }: Agent): void {
  const count = notebook.count()
  reply.write(count > 0 ? texts.greeting.hello : texts.greeting.helloWithoutMemos, { name, count })
  reply.write(texts.greeting.abilities)
}

function rename(reply: Reply, agent: Agent, name: string) {
  if (Array.from(name).length > LONGEST_NAME) return reply.write(texts.name.tooLong, { count: LONGEST_NAME })
  agent.rename(name)
  reply.call('agent_set_name', { name }, { success: true, agent_name: name })
  reply.write(texts.name.taken, { name })
}

function newNameIn(text: string): string {
  const name =
    NEW_NAME.exec(text)?.[1]?.replace(/(?:吧|好了|好[吗嗎]|怎[么麼][样樣]|了| from now on| now)$/i, '') ?? ''
  return /什[么麼]|啥/.test(name) ? '' : name.trim()
}

function remind(reply: Reply, agent: Agent, schedule: WishedSchedule, subject: string) {
  const time = agent.remind(schedule, subject)
  if (!time) return reply.write(texts.reminder.impossible)
  reply.call('cron_create', { title: subject }, { success: true, next_run_at: time })
  reply.write(schedule.kind === 'repeating' ? texts.reminder.repeating : texts.reminder.once, {
    time,
    subject,
  })
}

export function answerQuestion(reply: Reply, agent: Agent, question: Question): void {
  const { notebook } = agent
  const quote = QUOTE.exec(question.text)?.[1] ?? ''
  const slugs = [...new Set(linkedSlugs(question.text))]
  const text = question.text.replace(QUOTE, '').replace(memoUrls(), ' ').trim()

  if (question.hasPicture || ASKS_FOR_PICTURE.test(text)) return reply.write(texts.unable.picture)
  if (managesReminders(text)) return reply.write(texts.reminder.manage)
  const wish = readReminderWish([...question.earlier, text], agent.weekday)
  if (wish?.openHour) return reply.write(texts.reminder.whichHalf, { hour: wish.openHour })
  if (wish && !wish.schedule) {
    const { isUnread, subject } = wish
    return reply.write(texts.reminder[isUnread ? 'unread' : subject ? 'whatTime' : 'when'], { subject })
  }
  if (wish?.schedule)
    return remind(reply, agent, wish.schedule, wish.subject || texts.reminder.untitled[reply.language])
  const name = newNameIn(text)
  if (name) return rename(reply, agent, name)
  if (ASKS_FOR_NAME.test(text)) return reply.write(texts.name.yours, { name: agent.name })
  if (ASKS_FOR_HELP.test(text)) return introduce(reply, agent)
  if (ASKS_FOR_WEB.test(text)) return reply.write(texts.unable.web)
  if (ASKS_TO_WRITE.test(text)) return reply.write(texts.unable.write)
  const skill = skillNamedIn(text)
  if (skill) return useSkill(skill, reply, notebook, text)
  if (slugs.length > 0) return answerWithReferences(reply, notebook, slugs)

  // All words of an answer lead to memos that have nothing to do with it.
  const subject = SUBJECT.exec(quote)?.[1] ?? quote
  const keywords = [text, subject].map(keywordsOf).find((words) => words.length > 0)
  if (keywords) answerWithSearch(reply, notebook, keywords)
  else answerWithNewest(reply, notebook)
}

/** What a task says when its time has come. */
export function answerTask(reply: Reply, { notebook }: Agent, prompt: string): void {
  const skill = skillNamedIn(prompt)
  if (skill) useSkill(skill, reply, notebook, prompt)
  else reply.write(texts.reminder.due, { subject: prompt })
}
