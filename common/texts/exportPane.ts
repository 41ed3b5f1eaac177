/*
 * Supplies the labels around the standard export: the entries that lead to it, the pane that runs
 * it, and the messages for when it can't run or didn't finish. The pane offers offline web pages
 * first and lists Markdown, plain text and PDF as other formats. After an unfinished export,
 * `failedPrompt` points to the folder export, whose own wording sits in the `pages` section.
 */
import { defineTexts } from './define'

/**
 * `mobileAlertError` needs a value for `{address}`, and the slot must keep that spelling in each
 * language. `mobileAlert` and `footerNote.desc` end in a colon instead and have no slot, so they
 * read as complete only with something placed after them. `mobileAlert` asks for another device,
 * while `narrowWindow` only asks for a wider window, so the two aren't interchangeable.
 */
export default defineTexts('components', {
  Querybar: {
    export: { zh: '导出', en: 'Export', 'zh-TW': '導出' },
  },
  sidebar: {
    userMenu: {
      exportMenu: {
        option1: { zh: '导出笔记', en: 'Export memos', 'zh-TW': '導出筆記' },
      },
    },
  },
  sheetPages: {
    export: {
      info: {
        title: { zh: '导出全部笔记', en: 'Export all notes', 'zh-TW': '導出全部筆記' },
        subtitle: {
          zh: '将笔记导出为离线网页，保存到本地',
          en: 'Export notes as offline web pages and save them locally',
          'zh-TW': '將筆記導出為離線網頁，儲存到本機',
        },
        button: { zh: '导出', en: 'Export', 'zh-TW': '導出' },
        loading: { zh: '导出中', en: 'Exporting', 'zh-TW': '導出中' },
      },
      footerNote: {
        info: {
          zh: '导出过程中请耐心等待，不要关闭页面。',
          en: 'Please wait patiently during the export process and do not close the page.',
          'zh-TW': '導出過程中請耐心等待，不要關閉頁面。',
        },
        desc: { zh: '其他格式：', en: 'Other formats:', 'zh-TW': '其他格式：' },
        markdown: { zh: '导出 Markdown', en: 'Export Markdown', 'zh-TW': '導出 Markdown' },
        txt: { zh: '导出纯文本', en: 'Export plain text', 'zh-TW': '導出純文字' },
        pdf: { zh: '导出 PDF', en: 'Export PDF', 'zh-TW': '導出 PDF' },
      },
      notifications: {
        title: {
          zh: '如何只导出部分笔记',
          en: 'How to export only some notes',
          'zh-TW': '如何只導出部分筆記',
        },
      },
      failedPrompt: {
        title: { zh: '提示', en: 'Notice', 'zh-TW': '提示' },
        content: {
          zh: '上次导出没有完成。如果笔记中的附件较多或较大，可以试试实验性的文件夹导出，直接保存到本地文件夹。',
          en: 'Your last export did not finish. If your notes include many or large attachments, try the experimental folder export to save directly to a local folder.',
          'zh-TW':
            '上次導出沒有完成。如果筆記中的附件較多或較大，可以試試實驗性的資料夾導出，直接儲存到本機資料夾。',
        },
        confirm: { zh: '去试试', en: 'Try it', 'zh-TW': '去試試' },
        cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
      },
      mobileAlert: {
        zh: '请在大屏设备上打开网页版，进行导入或导出：',
        en: 'To import or export, open the web app on a device with a large screen:',
        'zh-TW': '請在大螢幕裝置上打開網頁版，進行導入或導出：',
      },
      mobileAlertSuccess: { zh: '已复制到剪贴板', en: 'Copied to clipboard', 'zh-TW': '已複製到剪貼簿' },
      mobileAlertError: {
        zh: '请在电脑上打开 {address}',
        en: 'Please open {address} on a computer',
        'zh-TW': '請在電腦上打開 {address}',
      },
      narrowWindow: {
        zh: '请把窗口拉宽一些，再进行导入或导出。',
        en: 'Make the window wider to import or export.',
        'zh-TW': '請把視窗拉寬一些，再進行導入或導出。',
      },
    },
  },
})
