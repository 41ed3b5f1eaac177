/** What lies in the user's data folder, beside "config.json" and the files of the recovery. */
export const folderNames = {
  /** Databases and storage of the pages: every memo that is not synced yet lives here. */
  pageStorage: 'pages',
  pageCache: 'pages-cache',
  /** Pictures of attachments, kept for showing them without the network. */
  images: 'temp',
  log: 'log',
  /** A newer release, until it is installed. */
  updates: 'updates',
  /** Where the running client hears of later starts. */
  instance: 'instance',
  backups: 'recovery-backups',
} as const
