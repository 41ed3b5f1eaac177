/** What the page knows of a newer release, and of how far the host has got with it. */
import { defineStore } from 'pinia'
import { isRelease, type UpdateInfo } from '@common/host/updates'
import { envConfig } from '@common/pages/envConfig'
import { compareAppVersions } from '@common/versions'
import { ApiClient, host } from '@web/services'
import { translate } from '@web/shell/i18n'
import { mayLoseUnsyncedChanges } from '@web/shell/signOut'

/** The start has more urgent things to fetch. */
const DOWNLOAD_DELAY_MS = 5000

/** Null when the service gives no answer that can be read: that says nothing about being up to date. */
async function fetchLatestRelease(): Promise<UpdateInfo | null> {
  const machineId = await host.request('get-machine-id', false)
  const answer = await ApiClient.get('/electron/latest', { machineId }, { silent: true })
  if (answer.kind !== 'done' || !isRelease(answer.data)) return null
  const release = answer.data
  const needUpdate = compareAppVersions(envConfig.APP_VERSION, release.version).code === 1
  return {
    ...release,
    version: needUpdate ? release.version : envConfig.APP_VERSION,
    needUpdate,
    show: false,
    updateType: release.isFullUpdate ? 'OPEN_ALL_UPDATE' : 'OPEN_PART_UPDATE',
  }
}

export const useAppUpdateStore = defineStore('appUpdate', {
  state: () => ({
    showUpdateModal: false,
    showUpdateTip: false,
    downloaded: false,
    /** Whole percent; 0 while no download runs. */
    downloadProgress: 0,
    /** This start follows an update. */
    updated: false,
    updateError: false,
    /** The dialog shows what is new in the version that runs. */
    openUpdateLogByUpdatedTips: false,
    updateInfo: null as UpdateInfo | null,
    check: 'none' as 'none' | 'running' | 'done' | 'failed',
  }),
  actions: {
    /** Once a page. A newer release is downloaded without asking. */
    async checkAtStart() {
      if (this.check !== 'none') return
      await this.checkUpdate()
      const info = this.updateInfo
      if (info?.needUpdate)
        setTimeout(() => host.send('appUpdate', this.updateInfo ?? info), DOWNLOAD_DELAY_MS)
    },

    async checkUpdate() {
      // What the host is at stays the release in question.
      if (this.check === 'running' || (this.updateInfo && (this.downloadProgress > 0 || this.downloaded)))
        return
      this.check = 'running'
      const info = await fetchLatestRelease()
      this.check = info ? 'done' : 'failed'
      this.updateInfo = info
      if (info?.needUpdate) host.send('appUpdateInfo', info)
    },

    download() {
      this.setDownloadProgress(1)
      host.send('downloadNow')
    },

    async install() {
      if (await mayLoseUnsyncedChanges(translate('components.update.installTips.content')))
        host.send('installAndReluanch')
    },

    setShowUpdateModal(isShown: boolean) {
      this.showUpdateModal = isShown
      if (isShown) void this.checkUpdate()
      else this.openUpdateLogByUpdatedTips = false
    },

    showUpdateLog() {
      this.setShowUpdateTip(false)
      this.openUpdateLogByUpdatedTips = true
      this.setShowUpdateModal(true)
    },

    setShowUpdateTip(isShown: boolean) {
      this.showUpdateTip = isShown
      if (isShown) return
      this.updated = false
      host.send('cancel-updated-startup-params')
    },

    setDownloadProgress(percent: number) {
      this.downloadProgress = Math.trunc(percent)
      this.updateError = false
    },

    setDownloaded(isDownloaded: boolean) {
      this.downloaded = this.showUpdateTip = isDownloaded
      this.downloadProgress = 0
      this.updateError = false
    },

    setUpdated(isUpdated: boolean) {
      this.updated = this.showUpdateTip = isUpdated
    },

    /** The release is announced, but its installer is not there yet. Only somebody who waits for it is told. */
    findNoInstaller() {
      if (this.downloadProgress > 0) this.fail()
    },

    fail() {
      this.setDownloaded(false)
      this.updateError = this.showUpdateTip = true
    },
  },
})
