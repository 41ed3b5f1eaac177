import { onUnmounted } from 'vue'
import { networkManager } from '@web/services'

/** Whoever opened a form without a connection goes on when it is there. */
export function onBackOnline(goOn: () => unknown): void {
  onUnmounted(networkManager.addListener((isOnline) => void (isOnline && goOn())))
}
