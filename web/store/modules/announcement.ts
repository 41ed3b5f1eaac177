import { defineStore } from 'pinia'
import { isNumber, isText } from '@common/checks'
import { ApiClient } from '@web/services'
import { asList, storedValue } from '../pageStorage'

type Id = number | string
interface Announcement {
  id: Id
  /** Until when it is current: "2026-01-05 09:30:00". */
  end_date?: string
  title?: string
  /** HTML */
  content?: string
}

const viewed = storedValue(
  'viewedAnnouncements',
  asList((id: unknown): id is Id => isNumber(id) || isText(id)),
)
const isCurrent = ({ end_date }: Announcement) =>
  Date.now() < new Date(end_date?.replace(' ', 'T') ?? '').getTime()

let asking: Promise<void> | undefined

/** What the service announces to everybody. The client's own notices give way to it until the user has closed it. */
export const useAnnouncementStore = defineStore('announcement', {
  state: () => ({
    show: false,
    announcement: null as Announcement | null,
    viewedAnnouncements: viewed.read(),
  }),
  actions: {
    /** All who ask at the same time share one request. */
    getAnnouncement(): Promise<void> {
      return (asking ??= this.load().finally(() => (asking = undefined)))
    },
    async load() {
      const outcome = await ApiClient.get<Announcement | null>('/announcement/show/', {}, { silent: true })
      if (outcome.kind !== 'done' || !outcome.data) return
      this.announcement = outcome.data
      this.show = isCurrent(outcome.data) && !this.viewedAnnouncements.includes(outcome.data.id)
    },
    hide() {
      if (this.announcement)
        viewed.write((this.viewedAnnouncements = [...this.viewedAnnouncements, this.announcement.id]))
      this.$patch({ show: false, announcement: null })
    },
  },
})
