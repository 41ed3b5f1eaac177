/** The host as the desktop program sees it: what it can be told and asked. */
import type { Link } from '../link'
import type { HostMessages, ShellMessages } from '../protocol'

export type Host = Link<HostMessages, ShellMessages>
