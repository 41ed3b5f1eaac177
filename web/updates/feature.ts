/*
 * Ties updates into the shell: it offers two components where updates are wanted, and turns
 * messages from the host into calls on the update store, which holds all the state.
 */
import { host, isOhos } from '@web/services'
import { defineFeature } from '@web/shell/features'

/** A browser has nothing to update; HarmonyOS and the store of macOS bring their updates themselves. */
const isWanted = () => host.kind === 'desktop' && !isOhos() && !host.shared.isStoreBuild

/**
 * Imported on demand, so registering the feature does not load the store; repeated calls reach the
 * same one.
 */
const appUpdate = async () => (await import('./appUpdate')).useAppUpdateStore()

export default defineFeature({
  places: {
    'home.overlay': { load: () => import('./AppUpdates.vue'), isWanted },
    'home.window-menu': { load: () => import('./UpdateMenuItem.vue'), isWanted },
  },
  hostMessages: {
    'show-update-window': async () => (await appUpdate()).setShowUpdateModal(true),
    // The store drops fractions, so 42.7 becomes 42; a missing percent counts as 0, which stands
    // for no download running.
    isDownload: async (progress) => (await appUpdate()).setDownloadProgress(progress?.percent ?? 0),
    downloaded: async () => (await appUpdate()).setDownloaded(true),
    updateError: async () => (await appUpdate()).fail(),
    'app-launch-with-updated': async (isUpdated) => isUpdated && (await appUpdate()).setUpdated(true),
    checkUpdateOf: () => undefined,
    noUpdate: async () => (await appUpdate()).findNoInstaller(),
  },
})
