/*
 * Gathers the messages for crashes, failed image actions, links, a full disk, a second running
 * copy and recovery, along with the titles of the file dialogs. Some entries are groups with a
 * title, message or button labels, and others, such as `diskFull`, are a single text. Values like
 * `{address}`, `{machine}` and `{file}` are named slots, so each translation may place them where
 * its grammar wants but must keep the names.
 */
import { defineTexts, type Text } from './define'

/**
 * Fills all languages with one string: `inEveryLanguage('Error')` gives 'Error' for `zh`, `en` and
 * `zh-TW` alike. The about box uses it too, so its text stays Chinese whichever language is
 * chosen, and the slots `{version}` and `{date}` pass through unchanged. `saveImageFailed` quotes
 * the "Copy Image" entry of the host's context menu, so the two must be renamed together.
 * `recoveryFailed` promises that another normal start deletes no local data, which the code behind
 * `retry` has to honor.
 */
const inEveryLanguage = (text: string): Text => ({ zh: text, en: text, 'zh-TW': text })

/** What the host says in boxes of its own. */
export default defineTexts('hostBoxes', {
  crash: {
    title: { zh: '程序出现异常', en: 'Something went wrong', 'zh-TW': '程式出現異常' },
    message: {
      zh: '因为某些原因导致程序崩溃，请联系客服进行处理.',
      en: 'kovra has stopped working. Please contact our support.',
      'zh-TW': '因為某些原因導致程式崩潰，請聯絡客服進行處理.',
    },
    download: {
      zh: '如果您使用的不是最新版, 请访问 {address} 下载最新版本.',
      en: 'If this is not the newest version, get it from {address}.',
      'zh-TW': '如果您使用的不是最新版, 請造訪 {address} 下載最新版本.',
    },
  },
  fileDialogs: {
    folder: { zh: '选择文件夹', en: 'Choose a folder', 'zh-TW': '選擇資料夾' },
    save: { zh: '选择保存位置', en: 'Choose where to save', 'zh-TW': '選擇儲存位置' },
  },
  saveImageFailed: {
    title: { zh: '保存图片失败', en: 'The image was not saved', 'zh-TW': '儲存圖片失敗' },
    message: {
      zh: '图片太大保存失败，请通过「复制图片」再进行粘贴',
      en: 'The image is too large. Use “Copy Image” and paste it instead.',
      'zh-TW': '圖片太大儲存失敗，請透過「複製圖片」再進行貼上',
    },
  },
  copyImageFailed: {
    title: { zh: '复制图片失败', en: 'The image was not copied', 'zh-TW': '複製圖片失敗' },
    message: {
      zh: '这台电脑读不了这种图片。可以先保存图片，再用其他应用打开。',
      en: 'This computer can’t read images of this kind. You can save it and open it in another application.',
      'zh-TW': '這台電腦讀不了這種圖片。可以先儲存圖片，再用其他應用程式打開。',
    },
  },
  imageOutOfReach: {
    title: { zh: '取不到这张图片', en: 'The image is out of reach', 'zh-TW': '取不到這張圖片' },
    message: {
      zh: '连上服务后请再试一次。',
      en: 'Please try again when the service can be reached.',
      'zh-TW': '連上服務後請再試一次。',
    },
  },
  openUrlFailed: {
    title: inEveryLanguage('Error'),
    message: inEveryLanguage('Open url error'),
  },
  openOtherProgram: {
    message: {
      zh: '要用其他应用打开这个链接吗？',
      en: 'Open this link in another application?',
      'zh-TW': '要用其他應用程式打開這個連結嗎？',
    },
    open: { zh: '打开', en: 'Open', 'zh-TW': '打開' },
  },
  noFileManager: {
    zh: '没有找到文件管理器。日志在这个文件夹中：',
    en: 'No file manager was found. The logs are in this folder:',
    'zh-TW': '沒有找到檔案管理員。日誌在這個資料夾中：',
  },
  diskFull: {
    zh: '磁盘已满，kovra 无法打开你的笔记。笔记都还在：请腾出一些空间，再启动 kovra。',
    en: 'The disk is full, so kovra can’t open your notes. They are safe: free some space, then start kovra again.',
    'zh-TW': '磁碟已滿，kovra 無法打開你的筆記。筆記都還在：請騰出一些空間，再啟動 kovra。',
  },
  openElsewhere: {
    zh: 'kovra 正在“{machine}”上运行，或者在那里没有正常退出。请先在那里退出，再在这里启动。如果它已经不在那里运行，请先删除这个文件：{file}',
    en: 'kovra is open on “{machine}”, or was not quit there. Quit it there, then start it here again. If it no longer runs there, delete this file first: {file}',
    'zh-TW':
      'kovra 正在「{machine}」上執行，或者在那裡沒有正常退出。請先在那裡退出，再在這裡啟動。如果它已經不在那裡執行，請先刪除這個檔案：{file}',
  },
  about: {
    title: inEveryLanguage('关于'),
    detail: inEveryLanguage('版本信息：\nAPP 版本：{version} \n日期：{date}'),
    confirm: inEveryLanguage('确定'),
  },
  recoveryFailed: {
    message: {
      zh: '恢复模式没能打开。可以再试一次正常启动，这次不会删除本地数据。',
      en: 'Recovery mode could not open. You can try a normal start once more; no local data will be deleted.',
      'zh-TW': '復原模式沒能打開。可以再試一次正常啟動，這次不會刪除本機資料。',
    },
    retry: { zh: '再试一次', en: 'Try again', 'zh-TW': '再試一次' },
  },
})
