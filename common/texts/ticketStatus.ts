/*
 * Gives the labels for the status of a ticket: solved, closed, newly answered or waiting for a
 * reply.
 */
import { defineTexts } from './define'

export default defineTexts('issue', {
  status: {
    resolved: { zh: '已解决', en: 'Solved', 'zh-TW': '已解決' },
    closed: { zh: '已关闭', en: 'Closed', 'zh-TW': '已關閉' },
    new_reply: { zh: '有新回复', en: 'New reply', 'zh-TW': '有新回覆' },
    waiting_reply: { zh: '等待回复', en: 'Waiting for a reply', 'zh-TW': '等待回覆' },
  },
})
