import { computed, ref } from 'vue'
import { isNumber, isRecord } from '@common/checks'
import { ApiClient, newerWins } from '@web/services'
import { asText, storedValue } from '../pageStorage'
import type { NotificationItem, RootState } from './state'

interface NotificationPreview {
  unreadCount: number
  latestId: string | null
}

/** The service answers with a bare number or with an object, whose fields have had several names. */
function readNotificationPreview(answer: unknown): NotificationPreview {
  if (!isRecord(answer)) return { unreadCount: isNumber(answer) ? answer : 0, latestId: null }
  const count = Number(answer.unread_count ?? answer.unreadCount ?? answer.count)
  const latest = [answer.latest, answer.latest_notification, answer.notification].find(isRecord)
  const latestId = answer.latest_id || answer.latestId || latest?.id
  return {
    unreadCount: Number.isFinite(count) ? count : 0,
    latestId: latestId ? String(latestId) : null,
  }
}

/** The newest notification that the user has been shown. */
const seenNotification = storedValue('notification_id', asText())

export function notificationsPart(state: RootState) {
  const seenId = ref(seenNotification.read())
  const beginList = newerWins()
  const beginPreview = newerWins()

  function setNotifications(list: NotificationItem[]) {
    state.notifications = list
    state.notificationUnreadCount = list.filter(({ readed }) => !readed).length
    state.notificationLatestId = list[0]?.id ? String(list[0].id) : null
  }

  function setNotificationUnreadPreview({ unreadCount, latestId }: NotificationPreview) {
    state.notificationUnreadCount = unreadCount
    if (latestId) state.notificationLatestId = latestId
  }

  return {
    /** The unread ones, unless the user has seen the newest: the number of the badge, and the reason for the dot. */
    newNotificationCount: computed(() => {
      const isNew = state.notificationLatestId ? state.notificationLatestId !== seenId.value : !seenId.value
      return isNew ? state.notificationUnreadCount : 0
    }),
    markNotificationsSeen() {
      if (!state.notificationLatestId) return
      seenId.value = state.notificationLatestId
      seenNotification.write(seenId.value)
    },
    setNotificationsAllReaded() {
      for (const notification of state.notifications) notification.readed = true
      state.notificationUnreadCount = 0
    },
    setNotificationReaded(id: NotificationItem['id']) {
      const notification = state.notifications.find((candidate) => candidate.id === id)
      if (!notification || notification.readed) return
      notification.readed = 1
      if (state.notificationUnreadCount > 0) state.notificationUnreadCount -= 1
    },

    async loadNotifications() {
      const isNewer = beginList()
      const outcome = await ApiClient.get<NotificationItem[]>(
        '/notification/mine',
        {},
        { silent: 'failures' },
      )
      if (outcome.kind === 'done' && Array.isArray(outcome.data) && isNewer()) setNotifications(outcome.data)
      return outcome
    },
    async loadNotificationUnreadPreview() {
      const isNewer = beginPreview()
      const outcome = await ApiClient.get('/notification/unread_preview', {}, { silent: 'failures' })
      if (outcome.kind === 'done' && isNewer())
        setNotificationUnreadPreview(readNotificationPreview(outcome.data))
    },
  }
}
