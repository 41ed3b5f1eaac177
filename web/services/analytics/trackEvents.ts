/** The events that every feature names alike. Properties of one's own come after the fixed ones, and win. */
import { eventTracker } from '../pageServices'

type Extra = Parameters<typeof eventTracker.track>[1]

export const trackEvents = {
  pageView: (page: string, extra?: Extra) => eventTracker.track('page_view', { page, ...extra }),
  /** For a page that counts how long it was read, in milliseconds. */
  pageLeave: (page: string, duration: number, extra?: Extra) =>
    eventTracker.track('page_leave', { page, duration, ...extra }),
  click: (element_type: string, element_id: string, extra?: Extra) =>
    eventTracker.track('click', { element_type, element_id, ...extra }),
  search: (keyword: string, result_count: number, extra?: Extra) =>
    eventTracker.track('search', { keyword, result_count, ...extra }),
  share: (share_type: string, content_id: string, extra?: Extra) =>
    eventTracker.track('share', { share_type, content_id, ...extra }),
  /** Sent at once: the page may not live much longer. */
  error: (error_type: string, error_message: string, extra?: Extra) =>
    eventTracker.track('error', { error_type, error_message, ...extra }, true),
}
