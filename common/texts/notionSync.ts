/*
 * Supplies the wording for connecting Notion and syncing memos into one of its databases, in
 * Simplified Chinese, English and Traditional Chinese. The texts follow the states of that task:
 * settings loading or failing to load, authorization, the choice of a target database, then sync
 * on, off or in error. A single defineTexts call takes the group name 'pages' and the tree of
 * texts, and its result is the default export.
 */
import { defineTexts } from './define'

/**
 * Several keys, among them dihqel, dgvsoq, k7watf and ykguyi, give no hint of their text, so find
 * them by wording and keep their spelling when editing. '6yc2hc' and '5xd5cp' need their quotes
 * because a bare property name can't start with a digit. The one placeholder is {error} in
 * sync_error: filled with "timeout" it reads 'Sync error: timeout', and its name has to stay the
 * same in all three languages. NotionSync keeps these texts apart from other branches under
 * 'pages', such as randomWalk.
 */
export default defineTexts('pages', {
  NotionSync: {
    title: { zh: 'Notion 同步', en: 'Notion Sync', 'zh-TW': 'Notion 同步' },
    untitled_database: { zh: '未命名数据库', en: 'Untitled database', 'zh-TW': '未命名資料庫' },
    configuration_error: {
      zh: '暂时无法读取 Notion 配置。',
      en: 'Notion settings could not be loaded.',
      'zh-TW': '暫時無法讀取 Notion 設定。',
    },
    database_error: {
      zh: '暂时无法读取 Notion 数据库。',
      en: 'Notion databases could not be loaded.',
      'zh-TW': '暫時無法讀取 Notion 資料庫。',
    },
    dihqel: {
      zh: '取消授权后，同步将停止。之后如再开启同步也会从零开始。',
      en: 'If unauthorized, synchronization will be stopped.',
      'zh-TW': '取消授權後，同步將停止。之後如再開啟同步也會從零開始。',
    },
    '6yc2hc': { zh: '取消授权', en: 'Unauthorize', 'zh-TW': '取消授權' },
    loading: {
      zh: '正在读取 Notion 配置…',
      en: 'Loading Notion settings…',
      'zh-TW': '正在讀取 Notion 設定…',
    },
    sync_enabled_short: { zh: '同步中', en: 'Syncing', 'zh-TW': '同步中' },
    notion_authed: { zh: '已授权', en: 'Authorized', 'zh-TW': '已授權' },
    notion_auth: { zh: 'Notion 授权', en: 'Notion Auth', 'zh-TW': 'Notion 授權' },
    workspace_hint: {
      zh: '授权后，kovra 才能将新笔记写入你的 Notion 工作区。',
      en: 'Connect Notion so kovra can write new memos to your workspace.',
      'zh-TW': '授權後，kovra 才能將新筆記寫入你的 Notion 工作區。',
    },
    retry: { zh: '重试', en: 'Retry', 'zh-TW': '重試' },
    sync_error: { zh: '同步错误：{error}', en: 'Sync error: {error}', 'zh-TW': '同步錯誤：{error}' },
    target_title: { zh: '同步位置', en: 'Sync destination', 'zh-TW': '同步位置' },
    dgvsoq: { zh: '选择 Database', en: 'Select database', 'zh-TW': '選擇 Database' },
    target_locked: {
      zh: '连接 Notion 后即可选择接收笔记的数据库。',
      en: 'Connect Notion to choose the database that receives your memos.',
      'zh-TW': '連接 Notion 後即可選擇接收筆記的資料庫。',
    },
    change_target: { zh: '更换', en: 'Change', 'zh-TW': '更換' },
    target_empty: {
      zh: '没有找到可用数据库，请先在 Notion 创建并授权一个数据库。',
      en: 'No available database was found. Create and share a database in Notion first.',
      'zh-TW': '沒有找到可用資料庫，請先在 Notion 建立並授權一個資料庫。',
    },
    sync_status_title: { zh: '同步状态', en: 'Sync status', 'zh-TW': '同步狀態' },
    k7watf: {
      zh: '已开启同步。初次同步可能较慢，请耐心等待。',
      en: 'Synchronization is on.',
      'zh-TW': '已開啟同步。初次同步可能較慢，請耐心等待。',
    },
    sync_disabled_short: { zh: '未开启', en: 'Not enabled', 'zh-TW': '未開啟' },
    sync_ready_hint: {
      zh: '选择数据库后即可开启自动同步。',
      en: 'Choose a database to enable automatic sync.',
      'zh-TW': '選擇資料庫後即可開啟自動同步。',
    },
    '5xd5cp': { zh: '开启同步', en: 'Enable sync', 'zh-TW': '開啟同步' },
    tips: {
      zh: '本功能仍在试验阶段，请勿将 Notion 作为唯一备份。同步会受 Notion API 频率限制影响。',
      en: 'This feature is still experimental. Do not use Notion as your only backup. Sync speed is subject to Notion API rate limits.',
      'zh-TW': '本功能仍在試驗階段，請勿將 Notion 作為唯一備份。同步會受 Notion API 頻率限制影響。',
    },
    workspace_title: { zh: 'Notion 工作区', en: 'Notion workspace', 'zh-TW': 'Notion 工作區' },
    ykguyi: { zh: '已设置 Database', en: 'Database', 'zh-TW': '已設定 Database' },
  },
})
