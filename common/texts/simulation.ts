import { defineTexts } from './define'

/** What the local service says where it stands in for a model. */
export default defineTexts('simulation', {
  line: {
    zh: '以上内容由本地服务根据你的笔记按规则模拟生成，没有使用 AI 模型。',
    en: 'This is simulated: the local service made it from your memos by simple rules, without an AI model.',
    'zh-TW': '以上內容由本機服務根據你的筆記按規則模擬產生，沒有使用 AI 模型。',
  },
})
