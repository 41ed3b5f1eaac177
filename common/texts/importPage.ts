/*
 * Supplies the wording, in Simplified Chinese, English and Traditional Chinese, for two ways of
 * importing memos. One takes an export as a ZIP or folder, and its texts follow it from choosing
 * and parsing through preview, the duplicate check and progress to the result. The other takes a
 * folder with one CSV and its images, and its texts add the image upload, the intermediate CSV and
 * the server task that ends the run. Nothing is computed here: the object goes to defineTexts
 * under 'pages' once, when the module loads, and the result is the default export.
 */
import { defineTexts } from './define'

/**
 * Names in braces are filled in by the caller, so each must be spelled alike in all three
 * languages. Values have to go in by name, not position: duplicateContent puts totalCount first in
 * Chinese but duplicatedCount first in English. The two flows also name their counts differently:
 * importFinished wants imported, skipped, failed and missingMedia, while csvImportFinished wants
 * success, skipped and failed. In csvPreviewStats, imageRefCount counts repeats and
 * uniqueImageCount doesn't: 5 rows whose 8 references point to 6 different pictures read "5 rows,
 * 8 image refs, 6 unique images to upload".
 */
export default defineTexts('pages', {
  LabsImport: {
    title: { zh: '导出文件导入', en: 'Export Import', 'zh-TW': '導出文件導入' },
    beta: { zh: '实验功能', en: 'Experimental', 'zh-TW': '實驗功能' },
    modeKovraExport: { zh: '导出文件导入', en: 'Export import', 'zh-TW': '導出文件導入' },
    modeCsvImageUpload: { zh: 'CSV 图片上传', en: 'CSV image upload', 'zh-TW': 'CSV 圖片上傳' },
    clear: { zh: '清空结果', en: 'Clear result', 'zh-TW': '清空結果' },
    folderUnsupported: {
      zh: '文件夹导入仅支持 Chrome 浏览器。',
      en: 'Folder import is only available in Chrome.',
      'zh-TW': '資料夾導入僅支持 Chrome 瀏覽器。',
    },
    onlineOnly: {
      zh: '该导入功能仅支持在线使用，请检查网络连接后重试。',
      en: 'This import flow requires an online connection. Please check your network and try again.',
      'zh-TW': '該導入功能僅支持在線使用，請檢查網路連線後重試。',
    },
    folderSource: { zh: '已选择文件夹', en: 'Selected folder', 'zh-TW': '已選擇資料夾' },
    previewSource: { zh: '导入来源：{source}', en: 'Source: {source}', 'zh-TW': '導入來源：{source}' },
    selectZip: { zh: '选择 ZIP 压缩包', en: 'Select ZIP package', 'zh-TW': '選擇 ZIP 壓縮包' },
    invalidZipType: { zh: '请选择 .zip 文件', en: 'Please select a .zip file', 'zh-TW': '請選擇 .zip 文件' },
    emptyZip: {
      zh: 'ZIP 中没有可导入的 memo',
      en: 'No importable memos were found in this ZIP',
      'zh-TW': 'ZIP 中沒有可導入的 memo',
    },
    parseSuccess: {
      zh: '成功解析 {count} 条笔记',
      en: '{count} memos parsed successfully',
      'zh-TW': '成功解析 {count} 條筆記',
    },
    parseFailed: { zh: '解析失败', en: 'Parsing failed', 'zh-TW': '解析失敗' },
    selectFolder: { zh: '选择导出文件夹', en: 'Select export folder', 'zh-TW': '選擇導出資料夾' },
    emptyFolder: {
      zh: '文件夹中没有可导入的 memo',
      en: 'No importable memos were found in this folder',
      'zh-TW': '資料夾中沒有可導入的 memo',
    },
    confirmTitle: {
      zh: '即将导入 {count} 条笔记',
      en: 'Import {count} memos',
      'zh-TW': '即將導入 {count} 條筆記',
    },
    confirmContent: {
      zh: '导入过程中请勿关闭页面或让设备进入休眠状态。',
      en: 'Please do not close the page or put your device to sleep during import.',
      'zh-TW': '導入過程中請勿關閉頁面或讓設備進入休眠狀態。',
    },
    startImport: { zh: '开始导入', en: 'Start import', 'zh-TW': '開始導入' },
    cancelled: { zh: '已取消导入', en: 'Import cancelled', 'zh-TW': '已取消導入' },
    importFinished: {
      zh: '导入完成，成功 {imported} 条，跳过 {skipped} 条，失败 {failed} 条，缺失附件 {missingMedia} 个',
      en: 'Import complete: {imported} success, {skipped} skipped, {failed} failed, {missingMedia} missing attachments',
      'zh-TW':
        '導入完成，成功 {imported} 條，跳過 {skipped} 條，失敗 {failed} 條，缺失附件 {missingMedia} 個',
    },
    importFailed: { zh: '导入失败', en: 'Import failed', 'zh-TW': '導入失敗' },
    cancelImport: { zh: '取消导入', en: 'Cancel import', 'zh-TW': '取消導入' },
    duplicateTitle: { zh: '检测到重复内容', en: 'Duplicate content detected', 'zh-TW': '檢測到重複內容' },
    duplicateContent: {
      zh: '待导入的 {totalCount} 条笔记中，有 {duplicatedCount} 条与当前内容重复，请选择导入方式。',
      en: '{duplicatedCount} out of {totalCount} memos already exist. Choose how to proceed.',
      'zh-TW': '待導入的 {totalCount} 條筆記中，有 {duplicatedCount} 條與當前內容重複，請選擇導入方式。',
    },
    importAll: { zh: '仍要导入', en: 'Import all', 'zh-TW': '仍要導入' },
    skipDuplicates: { zh: '只导入不重复的', en: 'Skip duplicates', 'zh-TW': '只導入不重複的' },
    descTitle: {
      zh: '导入 压缩包 / 文件夹',
      en: 'Reverse import from kovra exports',
      'zh-TW': '從 kovra 導出結果逆向導入',
    },
    desc: {
      zh: '支持导入 kovra 标准导出的 ZIP 压缩包，或导出得到的文件夹。',
      en: 'Supports importing from the standard kovra export ZIP package or an exported folder.',
      'zh-TW': '支持導入 kovra 標準導出的 ZIP 壓縮包，或導出得到的資料夾。',
    },
    previewTitle: { zh: '导入预览', en: 'Import preview', 'zh-TW': '導入預覽' },
    previewStats: {
      zh: '预计导入 {memoCount} 条笔记，检测到 {mediaCount} 个附件',
      en: '{memoCount} memos, {mediaCount} attachments detected',
      'zh-TW': '預計導入 {memoCount} 條筆記，檢測到 {mediaCount} 個附件',
    },
    importing: { zh: '正在导入', en: 'Importing', 'zh-TW': '正在導入' },
    preparing: { zh: '正在查找重复的笔记', en: 'Looking for duplicates', 'zh-TW': '正在查找重複的筆記' },
    memoProgress: {
      zh: '笔记进度 {current}/{total}',
      en: 'Memo progress {current}/{total}',
      'zh-TW': '筆記進度 {current}/{total}',
    },
    mediaProgress: {
      zh: '附件进度 {current}/{total}',
      en: 'Attachment progress {current}/{total}',
      'zh-TW': '附件進度 {current}/{total}',
    },
    resultTitle: { zh: '导入结果', en: 'Import result', 'zh-TW': '導入結果' },
    resultStats: {
      zh: '成功 {imported}，跳过 {skipped}，失败 {failed}，重复检测 {duplicated}，缺失附件 {missingMedia}',
      en: 'Success {imported}, skipped {skipped}, failed {failed}, duplicates {duplicated}, missing attachments {missingMedia}',
      'zh-TW':
        '成功 {imported}，跳過 {skipped}，失敗 {failed}，重複檢測 {duplicated}，缺失附件 {missingMedia}',
    },
    csvParseSuccess: {
      zh: '成功解析 {count} 行',
      en: '{count} rows parsed successfully',
      'zh-TW': '成功解析 {count} 行',
    },
    csvParseFailed: { zh: 'CSV 解析失败', en: 'CSV parsing failed', 'zh-TW': 'CSV 解析失敗' },
    csvNoCsv: {
      zh: '文件夹根目录未找到 CSV 文件',
      en: 'No CSV file found in the folder root',
      'zh-TW': '資料夾根目錄未找到 CSV 文件',
    },
    csvMultipleCsv: {
      zh: '文件夹根目录存在多个 CSV 文件，请只保留一个',
      en: 'Multiple CSV files found in the folder root; keep only one',
      'zh-TW': '資料夾根目錄存在多個 CSV 文件，請只保留一個',
    },
    csvEmpty: { zh: 'CSV 中没有数据行', en: 'CSV has no data rows', 'zh-TW': 'CSV 中沒有資料行' },
    csvMissingColumns: {
      zh: 'CSV 缺少必要列：{columns}',
      en: 'CSV is missing required columns: {columns}',
      'zh-TW': 'CSV 缺少必要列：{columns}',
    },
    csvConfirmTitle: {
      zh: '即将处理 {count} 行，上传 {imageCount} 张图片',
      en: 'Process {count} rows and upload {imageCount} images',
      'zh-TW': '即將處理 {count} 行，上傳 {imageCount} 張圖片',
    },
    csvConfirmContent: {
      zh: '处理过程中请勿关闭页面或让设备进入休眠状态。完成后会下载带 file_ids 的中间 CSV，并自动提交到服务端导入。',
      en: 'Please do not close the page or put your device to sleep. An intermediate CSV with file_ids will download, then the import task will be submitted automatically.',
      'zh-TW':
        '處理過程中請勿關閉頁面或讓設備進入休眠狀態。完成後會下載帶 file_ids 的中間 CSV，並自動提交到服務端導入。',
    },
    csvStartProcess: { zh: '开始处理', en: 'Start processing', 'zh-TW': '開始處理' },
    csvCancelled: { zh: '已取消处理', en: 'Processing cancelled', 'zh-TW': '已取消處理' },
    csvImportFailed: {
      zh: '导入任务失败，失败 {failed} 条',
      en: 'Import task failed, {failed} failed',
      'zh-TW': '導入任務失敗，失敗 {failed} 條',
    },
    csvImportFinishedWithErrors: {
      zh: '导入完成（含错误），成功 {success} 条，跳过 {skipped} 条，失败 {failed} 条',
      en: 'Import finished with errors: {success} success, {skipped} skipped, {failed} failed',
      'zh-TW': '導入完成（含錯誤），成功 {success} 條，跳過 {skipped} 條，失敗 {failed} 條',
    },
    csvImportFinished: {
      zh: '导入完成，成功 {success} 条，跳过 {skipped} 条，失败 {failed} 条',
      en: 'Import complete: {success} success, {skipped} skipped, {failed} failed',
      'zh-TW': '導入完成，成功 {success} 條，跳過 {skipped} 條，失敗 {failed} 條',
    },
    csvProcessFailed: { zh: '处理失败', en: 'Processing failed', 'zh-TW': '處理失敗' },
    csvCancelProcess: { zh: '取消处理', en: 'Cancel', 'zh-TW': '取消處理' },
    csvDescTitle: { zh: 'CSV + images 文件夹', en: 'CSV + images folder', 'zh-TW': 'CSV + images 資料夾' },
    csvDesc: {
      zh: '选择包含一个 CSV 文件和 images 文件夹的目录。上传图片后会回写 file_ids，下载中间 CSV（便于调试），并提交到服务端导入任务。',
      en: 'Select a folder that contains one CSV file and an images folder. Images are uploaded, file_ids are written back, an intermediate CSV is downloaded for debugging, and the file is submitted as a server import task.',
      'zh-TW':
        '選擇包含一個 CSV 文件和 images 資料夾的目錄。上傳圖片後會回寫 file_ids，下載中間 CSV（便於除錯），並提交到服務端導入任務。',
    },
    csvSelectFolder: { zh: '选择文件夹', en: 'Select folder', 'zh-TW': '選擇資料夾' },
    csvPreviewTitle: { zh: '处理预览', en: 'Process preview', 'zh-TW': '處理預覽' },
    csvPreviewStats: {
      zh: '共 {rowCount} 行，图片引用 {imageRefCount} 个，去重后待上传 {uniqueImageCount} 个',
      en: '{rowCount} rows, {imageRefCount} image refs, {uniqueImageCount} unique images to upload',
      'zh-TW': '共 {rowCount} 行，圖片引用 {imageRefCount} 個，去重後待上傳 {uniqueImageCount} 個',
    },
    csvProcessing: { zh: '正在上传图片', en: 'Uploading images', 'zh-TW': '正在上傳圖片' },
    csvUploadProgress: {
      zh: '图片进度 {current}/{total}',
      en: 'Image progress {current}/{total}',
      'zh-TW': '圖片進度 {current}/{total}',
    },
    csvSubmitting: { zh: '正在提交导入任务', en: 'Submitting import task', 'zh-TW': '正在提交導入任務' },
    csvSubmittingHint: {
      zh: '正在上传 CSV 并创建导入任务…',
      en: 'Uploading CSV and creating the import task…',
      'zh-TW': '正在上傳 CSV 並創建導入任務…',
    },
    csvImporting: { zh: '正在导入笔记', en: 'Importing memos', 'zh-TW': '正在導入筆記' },
    csvImportProgress: {
      zh: '导入进度 {current}/{total}（{status}）',
      en: 'Import progress {current}/{total} ({status})',
      'zh-TW': '導入進度 {current}/{total}（{status}）',
    },
    csvImportTaskId: { zh: '任务 ID：{taskId}', en: 'Task ID: {taskId}', 'zh-TW': '任務 ID：{taskId}' },
    csvResultTitle: { zh: '处理结果', en: 'Result', 'zh-TW': '處理結果' },
    csvResultStats: {
      zh: '成功上传 {uploaded}，跳过 {skipped}，上传失败 {failed}，输出行数 {rows}',
      en: 'Uploaded {uploaded}, skipped {skipped}, upload failed {failed}, rows {rows}',
      'zh-TW': '成功上傳 {uploaded}，跳過 {skipped}，上傳失敗 {failed}，輸出行數 {rows}',
    },
    csvImportResultStats: {
      zh: '导入状态 {status}：成功 {success}，跳过 {skipped}，失败 {failed}',
      en: 'Import status {status}: success {success}, skipped {skipped}, failed {failed}',
      'zh-TW': '導入狀態 {status}：成功 {success}，跳過 {skipped}，失敗 {failed}',
    },
  },
})
