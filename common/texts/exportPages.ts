/*
 * Holds the wording for two ways of exporting notes: the three numbered steps of the standard
 * export, and a page for the folder export, which writes straight into a folder. The nested object
 * goes to `defineTexts` under the section `pages`, and what comes back is the default export. Each
 * leaf gives one text in Simplified Chinese, English and Traditional Chinese, while the levels
 * above it only group. The folder export has a text for each stage of a run: start, progress,
 * cancel, success, failure, and going on with an unfinished export. The rest explains when to use
 * it and how it differs from the zip download.
 */
import { defineTexts } from './define'

/**
 * Some texts quote others, so change them together: `steps.step1` repeats the label in `action`,
 * and `notes.item4` repeats the one in `continue`, in all three languages. `progress` carries its
 * own percent sign, so the value for `{progress}` is a bare number: 40 reads "Exporting (40%)".
 * Step numbers are typed into the strings, so moving a step means renumbering it in each language.
 * The blank line in `desc` is two newline characters, which plain HTML would collapse into a space
 * unless whitespace is kept. `replace` speaks of an export from today, so it doesn't fit a folder
 * left from an earlier day.
 */
export default defineTexts('pages', {
  LabsDesktopBack: {
    back: { zh: '返回', en: 'Back', 'zh-TW': '返回' },
  },
  Export: {
    step1Desc: {
      zh: '1.搜索需要导出的内容（设置搜索范围，结果更准确）',
      en: '1. Search for the content that needs to be exported (set the search range for more accurate results);',
      'zh-TW': '1.搜尋需要導出的內容（設定搜尋範圍，結果更準確）',
    },
    step2Desc: {
      zh: '2.点击导出并确认',
      en: '2. Click Export and confirm in the pop-up;',
      'zh-TW': '2.點擊導出並確認',
    },
    step3Desc: {
      zh: '3.等待导出成功，保存到本地',
      en: '3. Wait for the data to be exported successfully and save it locally!',
      'zh-TW': '3.等待導出成功，儲存到本機',
    },
  },
  LabsExport: {
    title: { zh: '文件夹导出', en: 'Folder export', 'zh-TW': '資料夾導出' },
    beta: { zh: 'Beta', en: 'Beta', 'zh-TW': 'Beta' },
    whenToUse: { zh: '什么时候使用？', en: 'When should I use this?', 'zh-TW': '什麼時候使用？' },
    desc: {
      zh: '如果笔记中有大量图片或录音，普通导出可能难以处理过大的文件。\n\n此功能会把笔记直接保存到文件夹，而不是下载压缩包。先保存文字，再保存图片和录音。即使附件还没有下载完，也可以打开文件夹中的 HTML 文件阅读笔记。',
      en: 'If your notes include lots of images or audio, the standard export may struggle with very large files.\n\nThis feature saves your notes directly into a folder instead of downloading a zip file. Text is saved first, then images and audio. Even if attachments are not fully downloaded, you can open the HTML file in the folder to read your notes.',
      'zh-TW':
        '如果筆記中有大量圖片或錄音，普通導出可能難以處理過大的檔案。\n\n此功能會把筆記直接儲存到資料夾，而不是下載壓縮檔。先儲存文字，再儲存圖片和錄音。即使附件還沒有下載完，也可以打開資料夾中的 HTML 檔案閱讀筆記。',
    },
    action: { zh: '开始导出', en: 'Start export', 'zh-TW': '開始導出' },
    exporting: { zh: '导出中…', en: 'Exporting...', 'zh-TW': '導出中…' },
    continue: { zh: '继续导出', en: 'Continue export', 'zh-TW': '繼續導出' },
    continueDesc: {
      zh: '检测到未完成的导出。继续时，请再次选择相同的保存位置。',
      en: 'An unfinished export was detected. When continuing, please choose the same save location again.',
      'zh-TW': '檢測到未完成的導出。繼續時，請再次選擇相同的儲存位置。',
    },
    progress: {
      zh: '正在导出（{progress}%）',
      en: 'Exporting ({progress}%)',
      'zh-TW': '正在導出（{progress}%）',
    },
    cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
    cancelled: { zh: '已取消导出', en: 'Export cancelled', 'zh-TW': '已取消導出' },
    success: {
      zh: '导出完成，请查看所选的文件夹。',
      en: 'Export complete. Check the folder you selected.',
      'zh-TW': '導出完成，請查看所選的資料夾。',
    },
    failed: {
      zh: '导出失败，请重试。',
      en: 'Export failed. Please try again.',
      'zh-TW': '導出失敗，請重試。',
    },
    noMemos: { zh: '没有可导出的笔记', en: 'No notes to export', 'zh-TW': '沒有可導出的筆記' },
    replace: {
      zh: '所选位置已有一份今天的导出。要用这次导出的笔记替换它吗？',
      en: 'There is already an export from today in this place. Replace its notes with those of this export?',
      'zh-TW': '所選位置已有一份今天的導出。要用這次導出的筆記替換它嗎？',
    },
    unsupportedBrowser: {
      zh: '此功能需要 Chrome 或 kovra 桌面客户端，暂不支持 Safari 和 Firefox。',
      en: 'This feature requires Chrome or the kovra desktop app. Safari and Firefox are not supported yet.',
      'zh-TW': '此功能需要 Chrome 或 kovra 桌面用戶端，暫不支援 Safari 和 Firefox。',
    },
    steps: {
      title: { zh: '如何使用', en: 'How to use', 'zh-TW': '如何使用' },
      step1: { zh: '1. 点击「开始导出」', en: '1. Click "Start export"', 'zh-TW': '1. 點擊「開始導出」' },
      step2: { zh: '2. 选择保存位置', en: '2. Choose where to save', 'zh-TW': '2. 選擇儲存位置' },
      step3: {
        zh: '3. 完成后，打开文件夹中的 HTML 文件',
        en: '3. When done, open the HTML file in the folder',
        'zh-TW': '3. 完成後，打開資料夾中的 HTML 檔案',
      },
    },
    difference: {
      title: {
        zh: '和普通导出有什么不同？',
        en: 'How is this different from standard export?',
        'zh-TW': '和普通導出有什麼不同？',
      },
      zip: {
        zh: '普通导出：下载一个 .zip 文件，解压后查看。',
        en: 'Standard export: downloads a .zip file that you unzip to view.',
        'zh-TW': '普通導出：下載一個 .zip 檔案，解壓後查看。',
      },
      folder: {
        zh: '文件夹导出：直接写入文件夹，更适合附件很大的情况。',
        en: 'Folder export: writes a folder directly, better for very large attachments.',
        'zh-TW': '資料夾導出：直接寫入資料夾，更適合附件很大的情況。',
      },
    },
    notes: {
      title: { zh: '注意事项', en: 'Notes', 'zh-TW': '注意事項' },
      item1: {
        zh: '导出过程中请不要关闭此页面。',
        en: 'Do not close this page while exporting.',
        'zh-TW': '導出過程中請不要關閉此頁面。',
      },
      item2: {
        zh: '导出的是文件夹，不是压缩包。如需分享，请自行压缩。',
        en: 'You will get a folder, not a zip. Compress it yourself if you need to share.',
        'zh-TW': '導出的是資料夾，不是壓縮檔。如需分享，請自行壓縮。',
      },
      item3: {
        zh: '请用 Chrome 或 kovra 桌面客户端打开导出的 HTML 文件。',
        en: 'Open the exported HTML file with Chrome or the kovra desktop app.',
        'zh-TW': '請用 Chrome 或 kovra 桌面用戶端打開導出的 HTML 檔案。',
      },
      item4: {
        zh: '如果中途中断，可以回到此页面点击「继续导出」。',
        en: 'If the export is interrupted, come back to this page and click "Continue export".',
        'zh-TW': '如果中途中斷，可以回到此頁面點擊「繼續導出」。',
      },
    },
  },
})
