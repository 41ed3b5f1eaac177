import { defineTexts } from './define'

/** Asked before a new password takes effect. */
export default defineTexts('pages', {
  Account: {
    password_dialog: {
      confirm_title: { zh: '提示', en: 'Hint', 'zh-TW': '提示' },
      confirm_content: {
        zh: '确认后，所有设备都需要重新登录。还没同步的笔记，请先在原设备上完成同步。',
        en: "After this, you'll need to sign in again on all devices. Please sync any unsynced memos on your devices first.",
        'zh-TW': '確認後，所有裝置都需要重新登入。還沒同步的筆記，請先在原裝置上完成同步。',
      },
      confirm_button: { zh: '确定', en: 'Sure', 'zh-TW': '確定' },
      cancel_button: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
    },
  },
})
