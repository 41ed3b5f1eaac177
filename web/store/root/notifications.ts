import { isNumber, isRecord } from '@common/checks'
import { ApiClient } from '@web/services'
import type { NotificationItem, RootState } from './state'

export interface NotificationPreview {
  unreadCount: number
  latestId: string | null
  latest: NotificationItem | null
}

/** The service answers with a bare number or with an object, whose fields have had several names. */
export function readNotificationPreview(answer: unknown): NotificationPreview {
  if (!isRecord(answer)) return { unreadCount: isNumber(answer) ? answer : 0, latestId: null, latest: null }
  const count = Number(answer.unread_count ?? answer.unreadCount ?? answer.count)
  const latest = [answer.latest, answer.latest_notification, answer.notification].find(isRecord)
  const latestId = answer.latest_id || answer.latestId || latest?.id
  return {
    unreadCount: Number.isFinite(count) ? count : 0,
    latestId: latestId ? String(latestId) : null,
    latest: (latest as NotificationItem | undefined) ?? null,
  }
}

export function notificationsPart(state: RootState) {
  function setNotifications(list: NotificationItem[]) {
    state.notifications = list
    state.notificationUnreadCount = list.filter(({ readed }) => !readed).length
    const latest = list[0]?.id ? list[0] : null
    state.notificationLatest = latest
    state.notificationLatestId = latest && String(latest.id)
  }

  function setNotificationUnreadPreview({ unreadCount, latestId, latest }: NotificationPreview) {
    state.notificationUnreadCount = unreadCount
    if (!latestId && !latest) return
    state.notificationLatestId = latestId
    state.notificationLatest = latest
  }

  return {
    setNotifications,
    setNotificationUnreadPreview,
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
      const outcome = await ApiClient.get<NotificationItem[]>('/notification/mine')
      if (outcome.kind === 'done' && Array.isArray(outcome.data)) setNotifications(outcome.data)
      return outcome
    },
    async loadNotificationUnreadPreview() {
      const outcome = await ApiClient.get('/notification/unread_preview', {}, { silent: 'failures' })
      if (outcome.kind === 'done') setNotificationUnreadPreview(readNotificationPreview(outcome.data))
    },
  }
}
