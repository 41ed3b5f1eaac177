/*
 * Supplies the three-language wording for importing memos from a CSV, ZIP, HTML files, a folder or
 * pasted text, plus the menu entry for it. The texts follow an import from choosing a source
 * through file errors, warnings about what will be cut or split, confirmation and progress to the
 * closing counts. The entries weread, dedao, apple, shouji and dayone differ from the rest: their
 * language keys hold an image name, a dotted text key and a label. Those dotted keys point back
 * into otherSources in the same object, so renaming an entry there means changing the strings too.
 */
import { defineTexts } from './define'

/**
 * Some English texts hold a singular and a plural form split by " | ", where Chinese needs just
 * one: for unreadableDates, 1 reads "The date of one memo…" and 3 reads "The dates of 3 memos…".
 * Limits such as 10MB, 30000 characters and 200 attachments are written into the sentences, so a
 * changed limit must be edited in each language; imageTruncatedHint takes its limit as a value
 * instead. The name “的笔记.html” stays in Simplified Chinese everywhere because it is matched
 * against a file name. description_prefix opens a bracket that description_suffix closes, so the
 * two must be shown around the same insert.
 */
export default defineTexts('components', {
  sheetPages: {
    import: {
      title: { zh: '导入笔记', en: 'Import memos', 'zh-TW': '導入筆記' },
      uploadArea: {
        title: { zh: '上传 CSV 文件', en: 'Upload CSV file', 'zh-TW': '上傳 CSV 文件' },
        description: {
          zh: '可下载示例用 Excel/WPS 编辑',
          en: 'Download the sample and edit it in Excel/WPS.',
          'zh-TW': '可下載示例用 Excel/WPS 編輯',
        },
      },
      footerNote: {
        downloadSample: { zh: '下载示例文件', en: 'Download sample file', 'zh-TW': '下載示例文件' },
      },
      html: {
        info: {
          zh: '上传从 kovra 导出的 zip 包，只会把文本内容导入到 kovra',
          en: 'Uploading the zip package exported from kovra will only import the text content into kovra',
          'zh-TW': '上傳從 kovra 導出的 zip 包，只會把文本內容導入到 kovra',
        },
      },
      uploadAreaForApple: {
        title: { zh: '上传 ZIP 文件', en: 'Upload ZIP File', 'zh-TW': '上傳 ZIP 文件' },
        description: {
          zh: '选择从「iPhone 备忘录」导出的文件',
          en: "Select the file exported from 'Apple Notes'",
          'zh-TW': '選擇從「iPhone 備忘錄」導出的文件',
        },
      },
      uploadAreaForShouji: {
        title: { zh: '上传 HTML 文件', en: 'Upload HTML File', 'zh-TW': '上傳 HTML 文件' },
        description: {
          zh: '选择从「手记」导出的全部文件',
          en: "Select all files exported from 'Shouji'",
          'zh-TW': '選擇從「手記」導出的全部文件',
        },
      },
      uploadAreaForDayone: {
        title: { zh: '上传 CSV 文件', en: 'Upload CSV File', 'zh-TW': '上傳 CSV 文件' },
        description: {
          zh: '选择从「Day One」导出的文件',
          en: "Select the file exported from 'Day One'",
          'zh-TW': '選擇從「Day One」導出的文件',
        },
      },
      uploadAreaForPaste: {
        title: { zh: '粘贴导出的笔记内容', en: 'Paste Exported Memo Content', 'zh-TW': '貼上導出的筆記內容' },
      },
      completeButton: { zh: '完成', en: 'Done', 'zh-TW': '完成' },
      otherSources: {
        title: {
          zh: '查看如何从这些软件导入笔记到 kovra',
          en: 'Alternatively, we also support importing from these apps',
          'zh-TW': '查看如何從這些軟體導入筆記到 kovra',
        },
        heimao: { zh: '黑猫数据备份', en: 'Heimao Backup', 'zh-TW': '黑貓數據備份' },
        heimaoDesc: {
          zh: '支持即刻、微博，及华为、小米、OPPO、VIVO、荣耀笔记导出备份',
          en: 'Supports Jike, Weibo, and Huawei, Xiaomi, OPPO, VIVO, Honor Notes export',
          'zh-TW': '支援即刻、微博，及華為、小米、OPPO、VIVO、榮耀筆記導出備份',
        },
        weRead: { zh: '微信读书', en: 'WeChat Reading', 'zh-TW': '微信讀書' },
        iGet: { zh: '得到', en: 'IGet', 'zh-TW': '得到' },
        appleNotes: { zh: 'Apple 备忘录（Beta）', en: 'Apple Notes(Beta)', 'zh-TW': 'Apple 備忘錄（Beta）' },
        shouji: { zh: '手记', en: 'Journal', 'zh-TW': '手記' },
        dayOne: { zh: 'Day One', en: 'Day One', 'zh-TW': 'Day One' },
      },
      importButton: { zh: '导入 {count} 条笔记', en: 'Import {count} memos', 'zh-TW': '導入 {count} 條筆記' },
      invalidHtmlType: {
        zh: '请选择 .html 文件',
        en: 'Please select .html files',
        'zh-TW': '請選擇 .html 文件',
      },
      invalidFileType: {
        zh: '请选择 CSV 格式的文件',
        en: 'Please select a file in CSV format',
        'zh-TW': '請選擇 CSV 格式的文件',
      },
      fileTooLarge: { zh: '文件大小超过 10MB', en: 'File size exceeds 10MB', 'zh-TW': '文件大小超過 10MB' },
      zeroByteFile: {
        zh: '文件为空，请上传有效文件',
        en: 'The file is empty, please upload a valid file',
        'zh-TW': '文件為空，請上傳有效文件',
      },
      parseError: { zh: '文件解析失败', en: 'File parsing failed', 'zh-TW': '文件解析失敗' },
      missingHeaders: {
        zh: '文件内容格式不符合要求',
        en: 'The file content format does not meet the requirements',
        'zh-TW': '文件內容格式不符合要求',
      },
      parseSuccess: {
        zh: '成功解析 {count} 条笔记',
        en: 'Successfully parsed {count} memos',
        'zh-TW': '成功解析 {count} 條筆記',
      },
      preparing: { zh: '正在查找重复的笔记', en: 'Looking for duplicates', 'zh-TW': '正在查找重複的筆記' },
      importing: { zh: '笔记导入中', en: 'Importing memos...', 'zh-TW': '筆記導入中' },
      importComplete: {
        zh: '导入完成！成功: {count}条',
        en: 'Import complete! Success: {count}',
        'zh-TW': '導入完成！成功: {count}條',
      },
      importFailed: { zh: '失败: {count}条', en: 'Failed: {count}', 'zh-TW': '失敗: {count}條' },
      offline: {
        zh: '当前离线，无法提交导入任务',
        en: 'You are offline and cannot submit the import task',
        'zh-TW': '目前離線，無法提交導入任務',
      },
      uploadingImages: { zh: '正在上传图片', en: 'Uploading images', 'zh-TW': '正在上傳圖片' },
      submitting: { zh: '正在提交导入任务', en: 'Submitting import task', 'zh-TW': '正在提交導入任務' },
      imageTruncatedHint: {
        zh: '单条笔记最多 {limit} 张图，已跳过 {count} 张',
        en: 'Each memo supports up to {limit} images; skipped {count}',
        'zh-TW': '單條筆記最多 {limit} 張圖，已跳過 {count} 張',
      },
      serverImportFailed: {
        zh: '导入任务失败，请稍后重试',
        en: 'Import task failed. Please try again later.',
        'zh-TW': '導入任務失敗，請稍後重試',
      },
      serverSkipped: {
        zh: '跳过: {count}条（已导入）',
        en: 'Skipped: {count} (already imported)',
        'zh-TW': '跳過: {count}條（已導入）',
      },
      imageUploadFailed: {
        zh: '图片上传失败: {count}张',
        en: 'Image upload failed: {count}',
        'zh-TW': '圖片上傳失敗: {count}張',
      },
      folderNotSupported: {
        zh: '当前浏览器不支持选择文件夹，请使用 Chrome',
        en: 'Folder selection is not supported in this browser. Please use Chrome.',
        'zh-TW': '目前瀏覽器不支援選擇資料夾，請使用 Chrome',
      },
      folderNoCsv: {
        zh: '文件夹根目录需要恰好 1 个 CSV 文件',
        en: 'The folder root must contain exactly one CSV file',
        'zh-TW': '資料夾根目錄需要恰好 1 個 CSV 文件',
      },
      folderMultipleCsv: {
        zh: '文件夹根目录只能有 1 个 CSV 文件',
        en: 'The folder root must contain only one CSV file',
        'zh-TW': '資料夾根目錄只能有 1 個 CSV 文件',
      },
      folderMissingColumns: {
        zh: 'CSV 缺少必要列（platform / item_type / id / content / created_at / images）',
        en: 'CSV is missing required columns (platform / item_type / id / content / created_at / images)',
        'zh-TW': 'CSV 缺少必要欄位（platform / item_type / id / content / created_at / images）',
      },
      folderSummary: {
        zh: '共 {rows} 条笔记，约 {images} 张图片待上传',
        en: '{rows} memos, about {images} images to upload',
        'zh-TW': '共 {rows} 條筆記，約 {images} 張圖片待上傳',
      },
      weread: {
        zh: 'weread.png',
        en: 'components.sheetPages.import.otherSources.weRead',
        'zh-TW': '微信读书',
      },
      dedao: { zh: 'dedao.png', en: 'components.sheetPages.import.otherSources.iGet', 'zh-TW': '得到' },
      apple: {
        zh: 'apple.png',
        en: 'components.sheetPages.import.otherSources.appleNotes',
        'zh-TW': 'Apple 备忘录（Beta）',
      },
      shouji: {
        zh: 'shouji.png',
        en: 'components.sheetPages.import.otherSources.shouji',
        'zh-TW': '手记',
        noValidFiles: {
          zh: 'HTML文件中未找到有效的笔记内容',
          en: 'The HTML files hold no notes',
          'zh-TW': 'HTML文件中未找到有效的筆記內容',
        },
      },
      dayone: {
        zh: 'dayone.png',
        en: 'components.sheetPages.import.otherSources.dayOne',
        'zh-TW': 'Day One',
      },
      actionCard: {
        title: { zh: '导入至 kovra', en: 'Import to kovra', 'zh-TW': '導入至 kovra' },
        description_prefix: {
          zh: '请在大屏设备上通过网页（',
          en: 'Please continue the import process on a large-screen device via the web (',
          'zh-TW': '請在大屏設備上通過網頁（',
        },
        description_suffix: { zh: '）继续完成导入操作。', en: ').', 'zh-TW': '）繼續完成導入操作。' },
      },
      pasteEmptyError: { zh: '请粘贴内容后再试', en: 'Paste some text first', 'zh-TW': '請貼上內容後再試' },
      appleNotes: {
        noTxtFound: {
          zh: 'ZIP文件中未找到有效的笔记 .txt 文件',
          en: 'The ZIP file holds no notes as .txt files',
          'zh-TW': 'ZIP文件中未找到有效的筆記 .txt 文件',
        },
      },
      dayOne: {
        noValidRows: {
          zh: 'CSV文件中未找到有效的日记条目',
          en: 'The CSV file holds no journal entries',
          'zh-TW': 'CSV文件中未找到有效的日記條目',
        },
      },
      selectFolder: { zh: '选择文件夹', en: 'Select folder', 'zh-TW': '選擇資料夾' },
      removeFile: { zh: '移除文件', en: 'Remove file', 'zh-TW': '移除文件' },
      withAttachments: {
        zh: '从 kovra 的导出恢复（含附件）',
        en: 'Restore from a kovra export, with attachments',
        'zh-TW': '從 kovra 的導出恢復（含附件）',
      },
      unreadable: { zh: '读取文件失败。', en: 'The file could not be read.', 'zh-TW': '讀取文件失敗。' },
      damagedArchive: {
        zh: '不是 ZIP 压缩包，或压缩包已损坏',
        en: 'This is no ZIP archive, or it is damaged',
        'zh-TW': '不是 ZIP 壓縮包，或壓縮包已損壞',
      },
      lockedArchive: {
        zh: '压缩包设有密码，请解压后重新压缩为不带密码的 ZIP',
        en: 'The archive has a password. Unpack it, and pack it again without one.',
        'zh-TW': '壓縮包設有密碼，請解壓後重新壓縮為不帶密碼的 ZIP',
      },
      brokenQuote: {
        zh: '第 {line} 行的英文引号没有成对：{text}',
        en: 'The quotes in line {line} do not match: {text}',
        'zh-TW': '第 {line} 行的英文引號沒有成對：{text}',
      },
      surplusCells: {
        zh: '有一行的内容多于表头的列，含逗号的正文需要放在英文引号中：{text}',
        en: 'A row has more cells than the header. A text with commas needs quotes around it: {text}',
        'zh-TW': '有一行的內容多於表頭的欄，含逗號的正文需要放在英文引號中：{text}',
      },
      missingContentColumn: {
        zh: '缺少 content 列，请将正文所在列的标题改为 content',
        en: 'The column “content” is missing. Give this name to the column with the texts.',
        'zh-TW': '缺少 content 欄，請將正文所在欄的標題改為 content',
      },
      unusedColumns: {
        zh: '不会导入这些列：{columns}。正文取自 content 列，时间取自 created_at 列。',
        en: 'Not imported: {columns}. Texts come from the column “content”, dates from “created_at”.',
        'zh-TW': '不會導入這些欄：{columns}。正文取自 content 欄，時間取自 created_at 欄。',
      },
      unreadableDates: {
        zh: '{count} 条笔记的日期无法识别，将使用导入时间。',
        en: 'The date of one memo can’t be read. It gets the time of the import. | The dates of {count} memos can’t be read. They get the time of the import.',
        'zh-TW': '{count} 條筆記的日期無法識別，將使用導入時間。',
      },
      oversizedEntry: {
        zh: '压缩包中的文件解压后过大',
        en: 'A file in the archive is too large to unpack',
        'zh-TW': '壓縮包中的文件解壓後過大',
      },
      noPageInZip: {
        zh: 'ZIP文件中没有找到“的笔记.html”',
        en: 'No “的笔记.html” was found in the ZIP file',
        'zh-TW': 'ZIP文件中沒有找到“的笔记.html”',
      },
      noPageInFolder: {
        zh: '文件夹中没有找到“的笔记.html”',
        en: 'No “的笔记.html” was found in the folder',
        'zh-TW': '資料夾中沒有找到「的笔记.html」',
      },
      shortened: {
        zh: '超过 30000 字已截断: {count}条',
        en: 'Shortened to 30,000 characters: {count}',
        'zh-TW': '超過 30000 字已截斷: {count}條',
      },
      doubtfulLine: {
        zh: '文件没有说明文字编码，这一行读作：「{text}」。如果是乱码，请在表格软件中另存为 UTF-8 编码的 CSV。',
        en: 'The file doesn’t say how its letters are encoded. This line was read as “{text}”. If that is wrong, save the table as “CSV UTF-8” and choose it again.',
        'zh-TW':
          '文件沒有說明文字編碼，這一行讀作：「{text}」。如果是亂碼，請在表格軟體中另存為 UTF-8 編碼的 CSV。',
      },
      parted: {
        zh: '{count} 条笔记超过 30000 字，会分成几条导入，内容完整：{texts}',
        en: 'One memo is longer than 30,000 characters. It comes back whole, as several memos: {texts} | {count} memos are longer than 30,000 characters. They come back whole, each as several memos: {texts}',
        'zh-TW': '{count} 條筆記超過 30000 字，會分成幾條導入，內容完整：{texts}',
      },
      tooManyAttachments: {
        zh: '{count} 条笔记的附件超过 200 个，超出的部分不会导入：{texts}',
        en: 'One memo has more than 200 attachments. Only the first 200 are imported: {texts} | {count} memos have more than 200 attachments. Only the first 200 of each are imported: {texts}',
        'zh-TW': '{count} 條筆記的附件超過 200 個，超出的部分不會導入：{texts}',
      },
      damagedLine: {
        zh: '文件里有损坏的字符，会显示为 \uFFFD，第一处在这一行：「{text}」。其余内容不受影响，也可以先在文件中改好再导入。',
        en: 'The file has damaged characters, which show as \uFFFD. The first stands in this line: “{text}”. All else is read as written. You can mend the file first and choose it again.',
        'zh-TW':
          '文件裡有損壞的字符，會顯示為 \uFFFD，第一處在這一行：「{text}」。其餘內容不受影響，也可以先在文件中改好再導入。',
      },
      tooLong: {
        zh: '{count} 条笔记超过 30000 字，超出的部分不会导入，可先拆成几条：{texts}',
        en: 'One memo is longer than 30,000 characters. What comes after them is not imported, unless you split it first: {texts} | {count} memos are longer than 30,000 characters. What comes after them is not imported, unless you split them first: {texts}',
        'zh-TW': '{count} 條筆記超過 30000 字，超出的部分不會導入，可先拆成幾條：{texts}',
      },
      alreadyRunning: {
        zh: '另一个导入正在进行，或在其他标签页中等待确认，请稍后再试',
        en: 'Another import is running, or waits for your answer in another tab. Please try again later.',
        'zh-TW': '另一個導入正在進行，或在其他分頁中等待確認，請稍後再試',
      },
      notCaughtUp: {
        zh: '未能同步已有笔记，无法检查重复，请稍后重试',
        en: 'Your memos could not be synced to check for duplicates. Please try again later.',
        'zh-TW': '未能同步已有筆記，無法檢查重複，請稍後重試',
      },
      confirmContent: {
        zh: '导入过程中，请勿关闭页面或让设备进入休眠状态',
        en: 'Please do not close the page or put your device to sleep during import',
        'zh-TW': '導入過程中，請勿關閉頁面或讓裝置進入休眠狀態',
      },
      confirmManyTitle: { zh: '即将导入多条笔记', en: 'Import several memos', 'zh-TW': '即將導入多條筆記' },
      confirmManyContent: {
        zh: '{ideas} 条批注 和 {highlights} 条划线 将以笔记形式导入至 kovra。\n导入过程中，请勿关闭页面或让设备进入休眠状态。',
        en: '{ideas} comments and {highlights} highlights will become memos in kovra.\nPlease do not close the page or put your device to sleep during import.',
        'zh-TW':
          '{ideas} 條批註 和 {highlights} 條劃線 將以筆記形式導入至 kovra。\n導入過程中，請勿關閉頁面或讓裝置進入休眠狀態。',
      },
      duplicateContent: {
        zh: '待导入内容有 {count} 条与当前已存在 memo 重复，是否要继续导入？',
        en: '{count} of these memos already exist. Continue importing?',
        'zh-TW': '待導入內容有 {count} 條與當前已存在 memo 重複，是否要繼續導入？',
      },
      howTo: {
        export: { zh: '导出', en: 'Export', 'zh-TW': '導出' },
        import: { zh: '导入', en: 'Import', 'zh-TW': '導入' },
        exportText: {
          zh: '将笔记导出为离线网页，请在大屏设备上通过网页版完成：',
          en: 'To export your memos as an offline web page, use the web app on a large screen:',
          'zh-TW': '將筆記導出為離線網頁，請在大屏裝置上通過網頁版完成：',
        },
      },
    },
  },
  sidebar: {
    userMenu: {
      exportMenu: {
        option2: { zh: '导入笔记', en: 'Import memos', 'zh-TW': '導入筆記' },
      },
    },
  },
})
