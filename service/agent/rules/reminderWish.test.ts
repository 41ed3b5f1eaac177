import { expect, test } from 'vitest'
import { isReminderWish, readReminderWish } from './reminderWish'

const WEDNESDAY = 3
const repeating = (expression: string) => ({ kind: 'repeating', expression })
const once = (hour: number, minute: number, day?: object) => ({ kind: 'once', time: { hour, minute }, day })

test.each([
  ['每天晚上九点半提醒我写日记', repeating('30 21 * * *'), '写日记'],
  ['提醒我每天 8:05 吃晚饭前的药', repeating('5 8 * * *'), '吃晚饭前的药'],
  ['每周一九点提醒我开会', repeating('0 9 * * 1'), '开会'],
  ['每週一、三和週日下午 3 點 20 分提醒我澆花', repeating('20 15 * * 1,3,0'), '澆花'],
  ['每月15号上午10点提醒我交房租', repeating('0 10 15 * *'), '交房租'],
  ['工作日中午12点提醒我散步', repeating('0 12 * * 1-5'), '散步'],
  ['每天晚上 9 点问我一个问题', repeating('0 21 * * *'), '问我一个问题'],
  ['Remind me daily at 9pm to stretch.', repeating('0 21 * * *'), 'stretch'],
  ['remind me to call Ana every Monday and Friday at 12:30 am', repeating('30 0 * * 1,5'), 'call Ana'],
  ['remind me weekly at 7 to tidy up', repeating('0 7 * * 3'), 'tidy up'],
  ['明天早上七点提醒我带一点水', once(7, 0, { inDays: 1 }), '带一点水'],
  ['下周五 18:00 提醒我买花', once(18, 0, { weekday: 5, nextWeek: true }), '买花'],
  ['remind me once at 18:00 to water the plants', once(18, 0), 'water the plants'],
  [
    'remind me on 2031-03-04 at 9:15 about the lease',
    once(9, 15, { year: 2031, month: 3, day: 4 }),
    'the lease',
  ],
  ['半小时后提醒我关火', { kind: 'after', minutes: 30 }, '关火'],
  ['remind me in 10 minutes to leave', { kind: 'after', minutes: 10 }, 'leave'],
  ['每天 25:00 提醒我睡觉', null, '睡觉'],
  ['每月32号9点提醒我对账', null, '对账'],
  ['帮我创建一个定时任务', null, ''],
  ['Help me create a scheduled task', null, ''],
])('%s', (text, schedule, subject) => {
  expect(isReminderWish(text)).toBe(true)
  expect(readReminderWish(text, WEDNESDAY)).toEqual({ schedule, subject })
})

test.each(['我每天 7 点起床的那段时间写过什么', 'What did I write about reminders?'])(
  '"%s" is a question',
  (text) => expect(isReminderWish(text)).toBe(false),
)
