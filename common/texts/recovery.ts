/*
 * Texts for the choice offered after the app has repeatedly failed to open: back up and clear the
 * local data, or just try again. Each choice has an explanation, a button label and a failure
 * message.
 */
import { defineTexts } from './define'

/**
 * aboutBackup and aboutRetry quote the labels in backup and retry word for word in each language,
 * so rename them together. backupFailed tells the user that the data in use is still there, which
 * holds only while clearing waits for a finished copy.
 */
export default defineTexts('recovery', {
  title: { zh: '多次未能正常打开', en: 'Could not open normally', 'zh-TW': '多次未能正常打開' },
  damaged: {
    zh: '本地数据可能已经损坏。',
    en: 'Local data may be damaged.',
    'zh-TW': '本機資料可能已經損壞。',
  },
  aboutBackup: {
    zh: '「备份并清空」会由应用把当前缓存复制到本机备份目录，然后清空正在使用的数据并重新打开。之后需要重新登录。',
    en: 'Back up and clear copies the current cache into a backup folder on this computer, then clears the data in use and reopens the app. You will need to sign in again.',
    'zh-TW':
      '「備份並清空」會由應用程式把目前的快取複製到本機備份目錄，然後清空正在使用的資料並重新打開。之後需要重新登入。',
  },
  aboutRetry: {
    zh: '「再试一次」只重新打开应用，不会删除数据。',
    en: 'Try again only reopens the app and does not delete data.',
    'zh-TW': '「再試一次」只重新打開應用程式，不會刪除資料。',
  },
  backup: { zh: '备份并清空', en: 'Back up and clear', 'zh-TW': '備份並清空' },
  retry: { zh: '再试一次', en: 'Try again', 'zh-TW': '再試一次' },
  backingUp: {
    zh: '正在把缓存复制到备份目录，请稍候',
    en: 'Copying the cache into a backup folder...',
    'zh-TW': '正在把快取複製到備份目錄，請稍候',
  },
  backupFailed: {
    zh: '备份没有写完，正在使用的数据还在。',
    en: 'The backup was not finished. The data in use is still there.',
    'zh-TW': '備份沒有寫完，正在使用的資料還在。',
  },
  retryFailed: {
    zh: '暂时无法重新打开，请稍后再试。',
    en: 'Could not reopen the app. Try again in a moment.',
    'zh-TW': '暫時無法重新打開，請稍後再試。',
  },
  unavailable: {
    zh: '暂时无法执行这些操作。',
    en: 'These actions are unavailable right now.',
    'zh-TW': '暫時無法執行這些操作。',
  },
})
