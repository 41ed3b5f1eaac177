/*
 * Serves the less common preferences: switches, logging and export modes, and maintenance jobs
 * that change local data. Removing duplicate memos has the longest course. The search may find
 * none or fail; otherwise a dialog names the number found and asks. After that the texts tell
 * apart a deletion that is syncing, finished, waiting for a later sync, failed, or only partly
 * done. Rebuilding tags is simpler, with a question and two outcomes. Some settings take effect
 * only after a restart or a new login, and have texts that say so.
 */
import { defineTexts } from './define'

/**
 * The modes are siblings, such as webLogMode and webLogModeFull, because webLogMode is itself a
 * text and messagesOf would drop anything nested in it. Among the duplicates, "syncing" and
 * "notSynced" have English forms: a count of 1 gives "Deleted 1 duplicate memo.", 3 gives "Deleted
 * 3 duplicate memos." In "partly" the count is of memos already deleted, not of those left. The
 * crash test promises three more failing starts and recovery on the fourth; these numbers are
 * fixed in the wording and must match the start-up code.
 */
export default defineTexts('components', {
  sheetPages: {
    preferences: {
      spellcheck: { zh: '拼写检查', en: 'Spell check', 'zh-TW': '拼字檢查' },
      searchIndex: { zh: '搜索索引加速', en: 'Search index acceleration', 'zh-TW': '搜尋索引加速' },
      webLogMode: { zh: '网页日志采集', en: 'Web log capture', 'zh-TW': '網頁日誌收集' },
      webLogModeErrorOnly: { zh: '仅错误', en: 'Errors only', 'zh-TW': '僅錯誤' },
      webLogModeFull: { zh: '全部日志', en: 'All logs', 'zh-TW': '全部日誌' },
      exportHtmlMode: { zh: 'HTML 导出模式', en: 'HTML export mode', 'zh-TW': 'HTML 導出模式' },
      exportHtmlModeAuto: { zh: '自动', en: 'Auto', 'zh-TW': '自動' },
      exportHtmlModeTraditional: { zh: '非流式', en: 'Non-streaming', 'zh-TW': '非串流' },
      exportHtmlModeStreaming: { zh: '流式', en: 'Streaming', 'zh-TW': '串流' },
      removeDuplicatedMemos: { zh: '删除重复笔记', en: 'Remove duplicated memos', 'zh-TW': '刪除重複筆記' },
      deleteDuplicatedMemosDialog: {
        title: { zh: '确认删除', en: 'Confirm Delete', 'zh-TW': '確認刪除' },
        description: {
          zh: '找到 {count} 条重复的笔记，确认删除？',
          en: 'Found {count} duplicate Memos, confirm deletion?',
          'zh-TW': '找到 {count} 條重複的筆記，確認刪除？',
        },
        more: { zh: '还有 {count} 条', en: 'and {count} more', 'zh-TW': '還有 {count} 條' },
        confirm: { zh: '确认', en: 'Confirm', 'zh-TW': '確認' },
      },
      duplicates: {
        none: {
          zh: '没有找到重复的 Memo',
          en: 'No duplicate memos were found',
          'zh-TW': '沒有找到重複的 Memo',
        },
        notRead: {
          zh: '获取重复 Memo 失败，请重试',
          en: 'Duplicate memos could not be looked for. Please try again.',
          'zh-TW': '取得重複 Memo 失敗，請重試',
        },
        syncing: {
          zh: '删除 {count} 个重复的 Memo，同步中，请勿关闭页面...',
          en: 'Deleted {count} duplicate memo. Syncing, please keep the page open… | Deleted {count} duplicate memos. Syncing, please keep the page open…',
          'zh-TW': '刪除 {count} 條重複的筆記，同步中，請勿關閉頁面…',
        },
        done: { zh: '删除重复 memo 完成', en: 'Duplicate memos are removed', 'zh-TW': '刪除重複 memo 完成' },
        notSynced: {
          zh: '已将 {count} 条重复的笔记移入回收站，稍后会同步',
          en: '{count} duplicate memo is in the trash, and will be synced later | {count} duplicate memos are in the trash, and will be synced later',
          'zh-TW': '已將 {count} 條重複的筆記移入回收站，稍後會同步',
        },
        failed: {
          zh: '删除失败，请重试',
          en: 'Deleting failed. Please try again.',
          'zh-TW': '刪除失敗，請重試',
        },
        partly: {
          zh: '已删除 {count} 个，其余删除失败，请重试',
          en: 'Deleted {count}. The others could not be deleted, please try again.',
          'zh-TW': '已刪除 {count} 個，其餘刪除失敗，請重試',
        },
      },
      disableSystemProxy: { zh: '禁用系统代理', en: 'Disable system proxy', 'zh-TW': '停用系統代理' },
      restartNeeded: {
        zh: '重启APP后生效',
        en: 'This takes effect after a restart',
        'zh-TW': '重新啟動 APP 後生效',
      },
      restartNow: { zh: '立即重启', en: 'Restart now', 'zh-TW': '立即重新啟動' },
      envChangeSuccess: {
        zh: '切换环境成功，需要退出后重新登录',
        en: 'Switching the environment successfully, you need to log out and log in again',
        'zh-TW': '切換環境成功，需要登出後重新登入',
      },
      bootRecoveryTestCrash: {
        zh: '本地数据损坏测试',
        en: 'Corrupt local data test',
        'zh-TW': '本機資料損壞測試',
      },
      bootRecoveryTestCrashConfirm: {
        zh: '将写入损坏的窗口数据并退出。请再手动打开应用 3 次（每次都会退出），第 4 次打开会进入恢复模式。恢复模式中的「重试」不会清除这些数据，所以下次正常启动仍会退出。',
        en: 'This writes bad window data and quits. Open the app manually 3 more times (it will quit each time). The 4th open enters recovery. Try again in recovery does not remove this data, so the next normal start will quit again.',
        'zh-TW':
          '將寫入損壞的視窗資料並結束。請再手動開啟應用程式 3 次（每次都會結束），第 4 次開啟會進入復原模式。復原模式中的「重試」不會清除這些資料，所以下次正常啟動仍會結束。',
      },
      bootRecoveryTestCrashExit: { zh: '退出', en: 'Quit', 'zh-TW': '結束' },
      bootRecoveryTestCrashDevRefused: {
        zh: '开发版本不会进入恢复模式，已取消。请使用正式版本测试。',
        en: 'Development builds do not enter recovery. Cancelled. Test with a production build.',
        'zh-TW': '開發版本不會進入復原模式，已取消。請使用正式版本測試。',
      },
      showDebugConsole: { zh: '显示 DEV 控制台', en: 'Show DEV console', 'zh-TW': '顯示 DEV 主控台' },
      debugConsole: {
        title: { zh: '控制台', en: 'Console', 'zh-TW': '主控台' },
        clear: { zh: '清空', en: 'Clear', 'zh-TW': '清空' },
      },
      tagRebuild: {
        question: {
          zh: '标签重建可以修复侧边栏标签显示不正确的问题，是否继续？',
          en: 'Tag rebuild can fix incorrect tag display on the sidebar. Continue?',
          'zh-TW': '標籤重建可以修復側邊欄標籤顯示不正確的問題，是否繼續？',
        },
        done: { zh: '标签重建完成', en: 'Tag reconstruction is completed', 'zh-TW': '標籤重建完成' },
        failed: {
          zh: '标签重建失败，请重试',
          en: 'The tags could not be rebuilt. Please try again.',
          'zh-TW': '標籤重建失敗，請重試',
        },
      },
    },
  },
})
