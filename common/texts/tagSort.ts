/*
 * Words the sorting of tags by hand, from opening the list and moving a tag by mouse or keyboard
 * to saving the order, restoring the default or leaving. Each of these last three has a question
 * to confirm it, and a single title stands for such questions. Separate texts cover a device that
 * is offline and an order that fails to load.
 */
import { defineTexts } from './define'

/**
 * The same name can be a button in one group and a question in another. footer.cancel and the
 * outer reset are short labels, but confirm.cancel asks whether to leave with an unsaved order,
 * and confirm.reset asks whether to replace the custom order. confirm.content is the question
 * before saving, and confirm.confirm and confirm.quit are labels for the answers.
 */
export default defineTexts('components', {
  tagSort: {
    open: { zh: '排序', en: 'Sort', 'zh-TW': '排序' },
    offline: {
      zh: '当前设备离线，不可自定义排序',
      en: 'Tags cannot be sorted while this device is offline.',
      'zh-TW': '目前裝置離線，不可自訂排序',
    },
    allTag: { zh: '标签排序', en: 'Tag Sort', 'zh-TW': '標籤排序' },
    reset: { zh: '恢复默认', en: 'Reset', 'zh-TW': '恢復默認' },
    keys: {
      zh: '拖动，或按 Alt + ↑ / ↓ 移动',
      en: 'Drag, or press Alt + ↑ / ↓',
      'zh-TW': '拖動，或按 Alt + ↑ / ↓ 移動',
    },
    loadError: {
      zh: '标签排序加载失败',
      en: 'Could not load the order of your tags.',
      'zh-TW': '標籤排序載入失敗',
    },
    footer: {
      save: { zh: '保存', en: 'Save', 'zh-TW': '保存' },
      cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
      saveSuccess: { zh: '操作成功', en: 'Operation is successful', 'zh-TW': '操作成功' },
      saveError: { zh: '操作失败', en: 'Operation failed', 'zh-TW': '操作失敗' },
    },
    confirm: {
      title: { zh: '提示', en: 'Notice', 'zh-TW': '提示' },
      content: {
        zh: '保存标签排序后将无法撤销，是否确认？',
        en: 'After saving the tag sort, it will not be undocumented. Is it confirmed?',
        'zh-TW': '保存標籤排序後將無法撤銷，是否確認？',
      },
      confirm: { zh: '确认', en: 'Confirm', 'zh-TW': '確認' },
      quit: { zh: '退出', en: 'Quit', 'zh-TW': '退出' },
      cancel: {
        zh: '你的标签排序尚未保存，是否退出？',
        en: 'Your tag sort has not been saved yet, is it exited?',
        'zh-TW': '你的標籤排序尚未保存，是否退出？',
      },
      reset: {
        zh: '恢复默认排序将替换当前自定义排序结果，是否确认？',
        en: 'Restoring the default sort will replace the current custom sort result. Is it confirmed?',
        'zh-TW': '恢復默認排序將替換當前自定義排序結果，是否確認？',
      },
    },
  },
})
