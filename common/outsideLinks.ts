/**
 * These read files, run scripts or reach into the network of the machine. Addresses to open outside the client
 * come from memos, and a memo may come from anybody: from an import, a web hook, a shared text.
 */
const NEVER_OPENED = [
  'file:',
  'javascript:',
  'data:',
  'blob:',
  'vbscript:',
  'about:',
  'item:',
  'smb:',
  'ftp:',
  'nfs:',
  'dav:',
  'davs:',
  'sftp:',
  'afp:',
]

/** The scheme of an address that may leave the client, "https:"; null for every other text. */
export function openableScheme(address: string): string | null {
  if (!URL.canParse(address)) return null
  const { protocol } = new URL(address)
  return NEVER_OPENED.includes(protocol) ? null : protocol
}
