import { defineTexts } from './define'

/** Links that run a scheduled task of the agent. */
export default defineTexts('aiMasterSwitch', {
  cronUnavailable: {
    zh: '这个定时任务现在无法运行',
    en: 'This scheduled task cannot run now',
    'zh-TW': '這個定時任務現在無法執行',
  },
})
