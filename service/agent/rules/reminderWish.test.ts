/*
 * Checks how sentences in Chinese and English become reminders, from the words to the stored
 * schedule. Most cases run through `read`, which joins the reading of the wish to `scheduleOf` at
 * a fixed moment in UTC, so that expected dates don't depend on the day of the run. The tables
 * hold sentences with one clear time, sentences where the agent must ask, conversations that
 * settle the time over several turns, and sentences that are no wish at all.
 */
import { expect, test } from 'vitest'
import { zoneClock } from '../../time'
import { scheduleOf } from '../reminders/schedule'
import { readReminderWish } from './reminderWish'

/** A Wednesday, at two in the afternoon. */
const NOW = Date.parse('2031-03-05T14:00:00Z') / 1000
/**
 * Has to agree with `NOW`: the reader of the wish gets the weekday from here, while `scheduleOf`
 * works it out from the moment. It shows in "weekly at 7", which becomes "0 7 * * 3".
 */
const WEDNESDAY = 3

/** When a reminder comes, or null where the agent has to ask. Turns of a conversation are parted by "/". */
function read(conversation: string) {
  // A sentence that is no wish throws on the next line instead of giving null, so a null in
  // `comes` always means a wish whose time is open.
  const wish = readReminderWish(conversation.split(' / '), WEDNESDAY)!
  // Null arises in two ways: the wish has no schedule yet, or `scheduleOf` finds no fitting
  // moment. "Friday, 13 March" is of the second kind, as that day is a Thursday in 2031.
  const schedule = wish.schedule && scheduleOf(wish.schedule, NOW, zoneClock('UTC'))
  // Cuts the year and the seconds, so "2031-03-06T07:00:00Z" reads "03-06T07:00". Another year
  // stays visible, and cron expressions pass unchanged.
  return { comes: schedule && schedule.schedule_expr.replace(/^2031-|:00Z$/g, ''), subject: wish.subject }
}

// Dates count from Wednesday, 5 March, 14:00. The 5th at nine has passed, so it becomes 5 April,
// while the 31st is still ahead in March. Friday of next week is two days on plus seven, the 14th.
// "09:30" with its leading zero is a morning time and moves to tomorrow; "at 9:30" stands in the
// next table, since it might mean tonight.
test.each([
  ['每天晚上九点半提醒我写日记', '30 21 * * *', '写日记'],
  ['提醒我每天 8:05 吃晚饭前的药', '5 8 * * *', '吃晚饭前的药'],
  ['每周一九点提醒我开会', '0 9 * * 1', '开会'],
  ['每週一、三和週日下午 3 點 20 分提醒我澆花', '20 15 * * 1,3,0', '澆花'],
  ['每月15号上午10点提醒我交房租', '0 10 15 * *', '交房租'],
  ['工作日中午12点提醒我散步', '0 12 * * 1-5', '散步'],
  ['每天晚上 9 点问我一个问题', '0 21 * * *', '问我一个问题'],
  ['Remind me daily at 9pm to stretch.', '0 21 * * *', 'stretch'],
  ['remind me to call Ana every Monday and Friday at 12:30 am', '30 0 * * 1,5', 'call Ana'],
  ['remind me on Mondays at 9 to plan', '0 9 * * 1', 'plan'],
  ['remind me weekly at 7 to tidy up', '0 7 * * 3', 'tidy up'],
  ['明天早上七点提醒我带一点水', '03-06T07:00', '带一点水'],
  ['3天后上午9点提醒我交房租', '03-08T09:00', '交房租'],
  ['5号9点提醒我交房租', '04-05T09:00', '交房租'],
  ['31号上午9点提醒我对账', '03-31T09:00', '对账'],
  ['下周五 18:00 提醒我买花', '03-14T18:00', '买花'],
  ['今晚12点提醒我睡觉', '03-06T00:00', '睡觉'],
  ['remind me once at 18:00 to water the plants', '03-05T18:00', 'water the plants'],
  ['remind me in 3 days at 9am to pay', '03-08T09:00', 'pay'],
  ['remind me on the 5th at 9 to pay', '04-05T09:00', 'pay'],
  ['remind me to watch the sun tomorrow at half past six', '03-06T06:30', 'watch the sun'],
  [
    "remind me tomorrow at 9 to call Ana about Friday's dinner",
    '03-06T09:00',
    "call Ana about Friday's dinner",
  ],
  ['remind me on 2032-03-04 at 9:15 about the lease', '2032-03-04T09:15', 'the lease'],
  ['半小时后提醒我关火', '03-05T14:30', '关火'],
  ['一个半小时后提醒我关火', '03-05T15:30', '关火'],
  ['remind me in an hour and a half to leave', '03-05T15:30', 'leave'],
  ['大后天凌晨五点叫我起床', '03-08T05:00', '起床'],
  ['明天下午3点和客户开会,记得提醒我一下', '03-06T15:00', '和客户开会'],
  ['今晚9点提醒我明天带伞', '03-05T21:00', '明天带伞'],
  ['提醒我周六12点和小李吃饭', '03-08T12:00', '和小李吃饭'],
  ['每隔两小时提醒我喝水', '0 */2 * * *', '喝水'],
  ['每年5月20号早上9点提醒我买花', '0 9 20 5 *', '买花'],
  ['set a daily 9am reminder to stretch', '0 9 * * *', 'stretch'],
  ['remind me on Thursday, 13 March at 11 to see Dr. Lee', '03-13T11:00', 'see Dr. Lee'],
  ['明年三月五号上午十点提醒我交保险', '2032-03-05T10:00', '交保险'],
  ['remind me on March 5 next year at 10am to pay', '2032-03-05T10:00', 'pay'],
  ['一年后上午九点提醒我换滤芯', '2032-03-05T09:00', '换滤芯'],
  ['remind me in 3 months at 9am to see the dentist', '06-05T09:00', 'see the dentist'],
  // Nine has passed, so the evening is meant.
  ['9点提醒我喝一点水', '03-05T21:00', '喝一点水'],
  ['remind me at 09:30 to call', '03-06T09:30', 'call'],
])('"%s" comes at %s', (text, comes, subject) => expect(read(text)).toEqual({ comes, subject }))

// A wrong guess would remind at the wrong time, so these must give null rather than the nearest
// reading. Some have a rhythm that is not turned into a schedule, such as every two days, or an
// exception such as Sunday. Others name two times, a limit ("by 5") or an hour that fits both
// halves of the day. In "book a table for Friday at 8" the time belongs to the table, not to the
// reminder.
test.each([
  ...[
    '帮我创建一个定时任务',
    'Help me create a scheduled task',
    '每天 25:00 提醒我睡觉',
    '每月32号9点提醒我对账',
  ],
  ...[
    '下周9点提醒我开会',
    '月底9点提醒我对账',
    '提醒我9点月底对账',
    '差五分九点提醒我出门',
    '午饭后提醒我吃药',
  ],
  ...[
    '每两天9点提醒我浇花',
    '每天9点和18点提醒我吃药',
    '从明天开始每天9点提醒我喝水',
    '明天9点前提醒我交报告',
  ],
  ...['remind me every 2 days at 9 to water the plants', 'remind me to water the plants every 2 days at 9'],
  ...['remind me every day at 9 except Sunday to run', 'remind me daily at 8 and 20 to drink'],
  ...['remind me next Friday at 5pm to call', 'remind me next week at 9 to call', 'remind me by 5 to call'],
  ...['明天三点提醒我开会', 'remind me tomorrow at 3 to call'],
  ...['元旦早上十点提醒我拜年', '明天早上8点提醒我吃药,晚上8点再提醒一次'],
  ...[
    '晚上9点提醒我明天带伞',
    '每天早上8点提醒我打卡,周末除外',
    'remind me daily at 8 to take pills for two weeks',
  ],
  ...['12点半提醒我吃饭', 'remind me at 9:30 to call', 'remind me on Friday, 13 March at 11 to see Dr. Lee'],
  ...[
    'remind me to book a table for Friday at 8',
    'remind me to send the report by Friday 5pm',
    '提醒我把会议改到周五下午3点',
  ],
  ...['明天9点提醒我带证件,下午3点提醒我去银行', 'remind me tomorrow at 8 to eat and again at 9'],
])('"%s" makes the agent ask, since it may mean another time', (text) => expect(read(text).comes).toBeNull())

// Later turns fill in or replace what was said before, and the subject stays that of the first.
// "Tomorrow at 3" and then "pm" give 15:00, and "10" after "tomorrow at 9" moves only the hour.
// Repeating "at 9" doesn't settle "every 2 days", so the answer stays null, but "tomorrow at 9" is
// a full time and takes its place.
test.each([
  ['提醒我写日记 / 每天 9:00', '0 9 * * *', '写日记'],
  ['三天后提醒我交房租 / 上午9点', '03-08T09:00', '交房租'],
  ['明天三点提醒我开会 / 下午', '03-06T15:00', '开会'],
  ['remind me to call / tomorrow at 3 / pm', '03-06T15:00', 'call'],
  ['remind me every 2 days at 9 to call / at 9', null, 'call'],
  ['remind me every 2 days at 9 to call / tomorrow at 9', '03-06T09:00', 'call'],
  ['今天早上8点提醒我吃药 / 明早8点', '03-06T08:00', '吃药'],
  ['remind me tomorrow at 9 to call / 10', '03-06T10:00', 'call'],
  ['remind me at 9:30 to call / 9:30 pm', '03-05T21:30', 'call'],
  ['明天提醒我买菜 / 下班后 / 明天18点', '03-06T18:00', '买菜'],
])('the agent asks until it knows: %s', (conversation, comes, subject) =>
  expect(read(conversation)).toEqual({ comes, subject }),
)

// Here the reader itself must answer null, which lets `answerQuestion` go on to its other rules.
// Words like "remind" or a daily hour are not enough when the sentence asks about memos or
// declines a reminder. A different question in the middle of a conversation also ends the wish, so
// a time given after it belongs to nothing.
test.each([
  '我每天 7 点起床的那段时间写过什么',
  'What did I write about reminders?',
  '提醒我写日记 / 我写过什么 / 明天 9:00',
  'remind me to call / what did I write today?',
  'Show me the memos that remind me of summer',
  '明天不用提醒我开会',
  '叫我小宇',
])('"%s" is no wish', (text) => expect(readReminderWish(text.split(' / '), WEDNESDAY)).toBeNull())
