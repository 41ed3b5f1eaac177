/** What pages ask of macOS. On other systems nothing happens, or the answer is an error. */

/** What the widget needs to call the service by itself. */
export interface MacWidgetSession {
  accessToken: string
  accessExpiresAt?: number | null
  refreshToken?: string
  refreshExpiresAt?: number | null
  userId?: number | string
  apiEnv?: string
  language?: string
  deviceId?: string
  deviceModel?: string
  platform?: 'mac'
}

export type AppleNote = Record<'id' | 'title' | 'body' | 'creationDate' | 'modificationDate', string>

export type AppleNotesAnswer =
  | { status: 'success'; count: number; notes: AppleNote[] }
  | { status: 'success'; content: string }
  | { status: 'error'; message: string; error: string }

export interface MacCommands {
  /** Null when nobody is signed in. */
  'mac-widget:session': MacWidgetSession | null
}

export interface MacRequests {
  /** Every note of the Notes application: as records for the format "json", else as the system prints them. */
  'sync-apple-notes': { payload: { format?: string } | void; answer: AppleNotesAnswer }
}
