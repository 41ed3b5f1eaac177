import { defineStore } from 'pinia'
import { isNumber, isText } from '@common/checks'
import { ApiClient } from '@web/services'
import { asList, storedValue } from '../pageStorage'

export interface Announcement {
  id: number | string
  /** Until when it is shown. */
  end_date?: string
  [field: string]: unknown
}

type AnnouncementId = Announcement['id']
const isId = (value: unknown): value is AnnouncementId => isNumber(value) || isText(value)
const viewed = storedValue('viewedAnnouncements', asList(isId))

/** The banner with the service's announcement. One that the user closed does not come back. */
export const useAnnouncementStore = defineStore('announcement', {
  state: () => ({
    show: false,
    announcement: null as Announcement | null,
    viewedAnnouncements: viewed.read(),
  }),
  actions: {
    async getAnnouncement() {
      const outcome = await ApiClient.get<Announcement | null>('/announcement/show/', {}, { silent: true })
      if (outcome.kind !== 'done' || !outcome.data) return
      this.announcement = outcome.data
      const { id, end_date } = outcome.data
      const isCurrent = end_date !== undefined && Date.now() < new Date(end_date.replace(' ', 'T')).getTime()
      if (isCurrent && !this.viewedAnnouncements.includes(id)) this.show = true
    },
    open(announcement: Announcement) {
      this.announcement = announcement
      this.show = true
    },
    hide() {
      if (this.announcement) {
        this.viewedAnnouncements = [...this.viewedAnnouncements, this.announcement.id]
        viewed.write(this.viewedAnnouncements)
      }
      this.show = false
      this.announcement = null
    },
  },
})
