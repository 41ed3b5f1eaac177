/*
 * Describes the page that lists the devices an account is logged in on and lets the user log them
 * out. There are three reaches, one device, all others, or all including this one, and each has
 * its own group with a title, message, success and failed text. An empty list and a list that
 * could not be loaded are told apart, so a failure does not look like having no devices.
 */
import { defineTexts } from './define'

/**
 * The footer's sentence comes in pieces so that its links can be elements of their own. The pieces
 * bring their own spacing: "click here to " ends with a space and " (including current device)"
 * begins with one, so trimming either would run the words together in English. The Chinese pieces
 * need no spaces. loginTime likewise ends with its colon, ready for the time to follow. The first
 * day of recording stands written out in dateHint, in all three languages. sheetPages is also
 * filled by experimental.ts, which stays clear of "account" by using "preferences".
 */
export default defineTexts('components', {
  sheetPages: {
    account: {
      deviceManage: {
        header: { zh: '设备管理', en: 'Device Management', 'zh-TW': '裝置管理' },
        title: { zh: '登录设备管理', en: 'Login Device Management', 'zh-TW': '登入裝置管理' },
        empty: { zh: '暂无可管理的设备', en: 'No devices available to manage', 'zh-TW': '暫無可管理的裝置' },
        notLoaded: {
          zh: '没能获取设备列表',
          en: 'The devices could not be loaded',
          'zh-TW': '無法取得裝置列表',
        },
        loginTime: { zh: '登录时间：', en: 'Login time: ', 'zh-TW': '登入時間：' },
        currentDevice: { zh: '当前设备', en: 'Current device', 'zh-TW': '目前裝置' },
        revokeAction: { zh: '退出登录', en: 'Log out', 'zh-TW': '登出' },
        revokeOthersLink: { zh: '退出其他设备', en: 'Log out other devices', 'zh-TW': '登出其他裝置' },
        footer: {
          dateHint: {
            zh: '仅记录 2026/01/13 起登录的设备',
            en: 'Only devices logged in from 2026/01/13 onwards are recorded',
            'zh-TW': '僅記錄 2026/01/13 起登入的裝置',
          },
          hint: {
            zh: '如有未显示的设备需要远程退出，可点此',
            en: 'If you have devices that are not displayed and need to log out remotely, click here to ',
            'zh-TW': '如有未顯示的裝置需要遠端登出，可點此',
          },
          between: {
            zh: '、',
            en: ', ',
            'zh-TW': '、',
          },
          revokeAllLink: { zh: '退出所有设备', en: 'Log out all devices', 'zh-TW': '登出所有裝置' },
          hintSuffix: {
            zh: '（包括当前设备）',
            en: ' (including current device)',
            'zh-TW': '（包括目前裝置）',
          },
          warning: {
            zh: '退出前请确认所有内容均已同步，以免丢失数据',
            en: 'Please confirm that all content has been synced before logging out to avoid data loss',
            'zh-TW': '登出前請確認所有內容均已同步，以免遺失資料',
          },
        },
        revoke: {
          title: { zh: '退出登录？', en: 'Log out?', 'zh-TW': '登出？' },
          message: {
            zh: '该设备上未保存的数据将被清除',
            en: 'This will remove all unsaved data on this device',
            'zh-TW': '該裝置上未儲存的資料將被清除',
          },
          success: { zh: '已退出登录', en: 'Logged out successfully', 'zh-TW': '已登出' },
          failed: { zh: '退出登录失败', en: 'Failed to log out', 'zh-TW': '登出失敗' },
        },
        revokeOthers: {
          title: { zh: '退出其他设备？', en: 'Log out other devices?', 'zh-TW': '登出其他裝置？' },
          message: {
            zh: '除当前设备外，所有设备都将退出登录',
            en: 'This will log out all devices except this one',
            'zh-TW': '除目前裝置外，所有裝置都將登出',
          },
          success: { zh: '其他设备已退出登录', en: 'Other devices logged out', 'zh-TW': '其他裝置已登出' },
          failed: {
            zh: '退出其他设备失败',
            en: 'Failed to log out other devices',
            'zh-TW': '登出其他裝置失敗',
          },
        },
        revokeAll: {
          title: { zh: '退出所有设备？', en: 'Log out all devices?', 'zh-TW': '登出所有裝置？' },
          message: {
            zh: '所有设备（包括当前设备）上未保存的数据都将被清除',
            en: 'This will remove all unsaved data on all devices (including current device)',
            'zh-TW': '所有裝置（包括目前裝置）上未儲存的資料都將被清除',
          },
          success: {
            zh: '所有设备已退出登录',
            en: 'All devices logged out successfully',
            'zh-TW': '所有裝置已登出',
          },
          failed: {
            zh: '退出所有设备失败',
            en: 'Failed to log out all devices',
            'zh-TW': '登出所有裝置失敗',
          },
        },
      },
    },
  },
})
