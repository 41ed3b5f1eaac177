/** A release of the desktop client, and what page and host say to each other about it. */
import { isFlag, isRecord, isText } from '../checks'

/** What the service announces as the latest. */
export interface Release {
  version: string
  /** It needs a new installer. Otherwise an archive of the application's files is enough. */
  isFullUpdate: boolean
  /** By language: "zh", "en". */
  releaseNotes?: Record<string, string>
  /** The folder of the installers' feeds, or of the archives. */
  url: string
  /** Used in place of `url`: the folder of the feeds, or the archive itself. */
  upDateUrl?: string | null
}

export interface UpdateInfo extends Release {
  needUpdate: boolean
  show: boolean
  updateType: 'OPEN_ALL_UPDATE' | 'OPEN_PART_UPDATE'
}

/** The file "latest-linux.json", and likewise for each system, in the folder of the feeds. */
export interface InstallerFeed {
  version: string
  /** Its address, relative to the feed. */
  file: string
  /** Base64 */
  sha512: string
}

export const isVersion = (value: unknown): value is string =>
  isText(value) && /^\d+\.\d+\.\d+(-beta\.?\d*)?$/i.test(value)

export const isRelease = (value: unknown): value is Release =>
  isRecord(value) &&
  isVersion(value.version) &&
  isFlag(value.isFullUpdate) &&
  isText(value.url) &&
  isText(value.upDateUrl ?? '')

export interface UpdateCommands {
  /** The host takes the release, and begins to download it. */
  appUpdate: UpdateInfo
  /** It only takes it. */
  appUpdateInfo: UpdateInfo
  /** It takes it, and opens the dialog where the record asks for that. */
  appUpdateForView: UpdateInfo
  downloadNow: void
  installNow: void
  installAndReluanch: void
  /** Closes the window of its own that an update may have. Today it is a dialog of the main page. */
  cancelCheckUpdate: void
  /** The user has seen that the client was updated. */
  'cancel-updated-startup-params': void
}

export interface UpdateEnvelopes {
  'show-update-window': undefined
  /** True while the feed is being read. */
  checkUpdateOf: boolean
  /** The feed has nothing newer after all. */
  noUpdate: true
  isDownload: { percent: number }
  downloaded: true
  updateError: string | undefined
}
