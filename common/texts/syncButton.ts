/*
 * Words the states of syncing in three languages: ready to start, under way, and held up because
 * the device is offline.
 */
import { defineTexts } from './define'

export default defineTexts('tooltips', {
  sync_now: { zh: '立即同步', en: 'Sync now', 'zh-TW': '立即同步' },
  sync_status: { zh: '同步中', en: 'Syncing', 'zh-TW': '同步中' },
  offline_status: {
    zh: '当前设备网络离线，请切换网络或稍后再试',
    en: 'The device network is offline, please switch the network or try again later',
    'zh-TW': '目前裝置網路離線，請切換網路或稍後再試',
  },
})
