/** Notices and announcements, the feedback form, the user's tickets, the help centre and the guide for phones. */
import { eventTracker } from '@web/services'
import { defineFeature } from '@web/shell/features'
import { openSheet } from '@web/shell/sheets'
import { useRootStore } from '@web/store'

/**
 * The names given to openSheet under drafts, menuEntries and hostMessages are keys of sheets, so a
 * sheet that is renamed there must be renamed in those places too.
 */
export default defineFeature({
  routes: [
    {
      path: '/feedback',
      name: 'feedback',
      // Imported inside a function, so the page's code is loaded when it is needed and not
      // together with this module.
      component: () => import('./help/FeedbackPage.vue'),
      meta: { requireAuth: true },
    },
    {
      path: '/app-guide',
      name: 'guide',
      component: () => import('./guide/Guide.vue'),
      meta: { title: 'kovra App 快速记录指南' },
    },
  ],
  places: { 'home.overlay': { load: () => import('./notices/AnnouncementBanner.vue') } },
  sheets: {
    notifications: { load: () => import('./notices/NoticeSheet.vue') },
    feedback: { load: () => import('./feedback/FeedbackSheet.vue'), staysOpen: true },
    myFeedback: { load: () => import('./tickets/MyFeedbackSheet.vue'), staysOpen: true },
    help_center: { load: () => import('./help/HelpCenterSheet.vue'), staysOpen: true },
  },
  drafts: {
    'draft:feedback-reply:': { resume: () => openSheet('myFeedback') },
    'draft:feedback': { resume: () => openSheet('feedback') },
  },
  menuEntries: {
    user: [
      {
        text: 'components.sidebar.userMenu.notifications',
        icon: 'notice',
        order: 30,
        // A function, so the store is asked when the badge is wanted and not while this module
        // loads, when there may be no store yet.
        badge: () => useRootStore().newNotificationCount,
        run() {
          eventTracker.track('user_menu_notification')
          openSheet('notifications')
        },
      },
      {
        text: 'components.sidebar.userMenu.help',
        icon: 'help',
        order: 40,
        // The host message 'open-help' opens the same sheet, but only the way through the menu is
        // tracked.
        run() {
          eventTracker.track('user_menu_help')
          openSheet('help_center')
        },
      },
    ],
  },
  hostMessages: {
    'open-feedback': () => openSheet('feedback'),
    'open-help': () => openSheet('help_center'),
  },
})
