/*
 * Phrases the answers of the local service that connects AI apps, Notion and the API URL to the
 * client: refusals, invalid input, a reached daily limit and success.
 */
import { defineTexts } from './define'

/**
 * The limits are written into the sentences, not filled in: 128 characters for a token name,
 * 30,000 for content, 100 memos a day. Whoever changes a limit where it is enforced must change
 * all three languages here. "written" and "saved" differ in Chinese but read alike in English.
 */
export default defineTexts('connectionsService', {
  noMcp: {
    zh: '本地服务不是 MCP 服务器，AI 应用连接不上。',
    en: 'The local service is no MCP server, so AI apps cannot connect to it.',
    'zh-TW': '本機服務不是 MCP 伺服器，AI 應用程式無法連接。',
  },
  noNotion: {
    zh: '本地服务无法连接 Notion。',
    en: 'The local service cannot reach Notion.',
    'zh-TW': '本機服務無法連接 Notion。',
  },
  unknownProgram: {
    zh: '这个应用或它的返回地址没有登记过。',
    en: 'This app, or the address it returns to, is not registered.',
    'zh-TW': '這個應用程式或它的返回位址沒有登記過。',
  },
  badRequest: {
    zh: '授权请求无效或已过期，请重新发起。',
    en: 'The request for access is invalid or has expired. Please start it again.',
    'zh-TW': '授權請求無效或已過期，請重新發起。',
  },
  notFound: { zh: '没有找到这一项。', en: 'This is not there any more.', 'zh-TW': '沒有找到這一項。' },
  badName: {
    zh: 'Token 名称长度需在 1~128 之间',
    en: 'Token name must be 1-128 characters',
    'zh-TW': 'Token 名稱長度需在 1~128 之間',
  },
  noWebhook: {
    zh: '这个 API URL 无效或已重置。',
    en: 'This API URL is invalid or has been reset.',
    'zh-TW': '這個 API URL 無效或已重設。',
  },
  badContent: {
    zh: 'content 不能为空，且最多 30000 字。',
    en: '"content" must hold between 1 and 30,000 characters.',
    'zh-TW': 'content 不能為空，且最多 30000 字。',
  },
  dayIsFull: {
    zh: '今天已通过 API 发布 100 条。',
    en: '100 memos have been written by the API today.',
    'zh-TW': '今天已透過 API 發布 100 則。',
  },
  written: { zh: '已记录', en: 'Saved', 'zh-TW': '已記錄' },
  saved: { zh: '已保存', en: 'Saved', 'zh-TW': '已儲存' },
})
