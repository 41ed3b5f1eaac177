import { defineTexts } from './define'

export default defineTexts('components', {
  logout: {
    tips: {
      title: { zh: '提示', en: 'Notice', 'zh-TW': '提示' },
      content: {
        zh: '当前有笔记内容未完成同步，退出登录会导致内容丢失，请等待完成同步后再退出。',
        en: 'There is currently Memo content that has not been synchronized. Logging out will result in loss of content. Please wait for the synchronization to complete before logging out.',
        'zh-TW': '當前有筆記內容未完成同步，退出登入會導致內容丟失，請等待完成同步後再退出。',
      },
      lastCopies: {
        zh: '服务中可能缺少你的部分笔记。退出登录会删除本机上的最后一份。请先导出，重新登录或注册后再导入。',
        en: 'The service may no longer have all of your memos. Logging out would delete the last copy, which is on this device. Export them first, and import them after you have logged in or signed up again.',
        'zh-TW':
          '服務中可能缺少你的部分筆記。退出登入會刪除本機上的最後一份。請先導出，重新登入或註冊後再導入。',
      },
      draft: {
        zh: '你有还没写完的笔记，退出登录会丢失所有未保存的内容。',
        en: 'You have unfinished memos. Logging out will lose everything that is not saved.',
        'zh-TW': '你有還沒寫完的筆記，退出登入會丟失所有未儲存的內容。',
      },
      unsaved: {
        zh: '你有还没保存或发送的内容，退出登录会丢失它。',
        en: 'You have written something that is not saved or sent yet. Logging out will lose it.',
        'zh-TW': '你有還沒儲存或傳送的內容，退出登入會丟失它。',
      },
      confirm: { zh: '强制退出', en: 'Force quit', 'zh-TW': '強制退出' },
      cancel: { zh: '等待同步', en: 'Waiting for synchronization', 'zh-TW': '等待同步' },
      export: { zh: '导出笔记', en: 'Export memos', 'zh-TW': '導出筆記' },
      stay: { zh: '继续写', en: 'Keep writing', 'zh-TW': '繼續寫' },
    },
  },
})
