import { defineStore } from 'pinia'
import { ApiClient } from '@web/services'

interface Announcement {
  /** Until when it is current: "2026-01-05 09:30:00". */
  end_date?: string
}

/** Whether the service has a current announcement. The client's own notices give way to it. */
export const useAnnouncementStore = defineStore('announcement', {
  state: () => ({ show: false }),
  actions: {
    async getAnnouncement() {
      const outcome = await ApiClient.get<Announcement | null>('/announcement/show/', {}, { silent: true })
      const end = outcome.kind === 'done' && outcome.data?.end_date
      if (end) this.show = Date.now() < new Date(end.replace(' ', 'T')).getTime()
    },
  },
})
