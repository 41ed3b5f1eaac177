/** Whether a user uploads videos as they are from this device, where the service allows that. */
import { pageStorage } from '@web/store'

type UserId = number | string | null | undefined

const keyOf = (userId: UserId) => `kovra_video_upload_original_${userId}`

export const getKeepOriginalVideo = (userId: UserId): boolean =>
  Boolean(userId) && pageStorage.get(keyOf(userId)) === '1'

export function setKeepOriginalVideo(userId: UserId, isOn: boolean): void {
  if (userId) pageStorage.set(keyOf(userId), isOn ? '1' : '0')
}
