/** What the client and the support service say to each other. */
import type { Language } from '../texts/define'

export const SUPPORT_APP_ID = 1000

/** Client and local service share it. It guards nothing by itself: the user's token does. */
export const LOCAL_SUPPORT_KEY = 'k7Qm2Xc9Lp4Vt8Rd'

export const FEEDBACK_TYPES = ['suggest', 'bug', 'account', 'invoice', 'other'] as const
export type FeedbackType = (typeof FEEDBACK_TYPES)[number]

export type FeedbackFile = { file_type: string; file_url: string }

export interface FeedbackChat {
  /** "user", or anything else for the support side. */
  role: string
  content: string
  files?: FeedbackFile[]
  created_at: string
}

export interface FeedbackTicket {
  order_no: string
  title: string
  /** "solved", "closed", or anything else while it is open. */
  status: string
  /** Who had the last word. */
  status_by_role: string
  last_chat_at: string
  chats?: FeedbackChat[]
}

export interface OssStsCredentials {
  access_key_id: string
  access_key_secret: string
  security_token: string
  expiration: string
  /** Where objects are put. */
  host: string
}

export interface HelpDocument {
  doc_id: number
  title: string
  /** Markdown; in a search result, markup. */
  content: string
}

export interface HelpCategory {
  category_id: number
  name: string
  docs?: Pick<HelpDocument, 'doc_id' | 'title'>[]
}

/** The local service has a document on each. Their places make the ids that stand in addresses: add at the end. */
export const HELP_SUBJECTS = [
  'data',
  'offline',
  'export',
  'simulated',
  'tags',
  'review',
  'mcp',
  'webhook',
  'shortcuts',
  'insight',
  'agent',
  'map',
  'voice',
] as const
export type HelpSubject = (typeof HELP_SUBJECTS)[number]

export const helpCategoryId = (language: Language): number => (language === 'en' ? 2 : 1)

export const helpDocumentId = (subject: HelpSubject, language: Language): number =>
  helpCategoryId(language) * 100 + HELP_SUBJECTS.indexOf(subject) + 1
