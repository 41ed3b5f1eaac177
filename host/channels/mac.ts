/** What the main page asks of macOS. */
import { isRecord, isText } from '@common/checks'
import type { MacWidgetSession } from '@common/host/macMessages'
import type { HostBasics } from '../basics'
import { getAllNotes, notesFailure } from '../mac/appleNotes'
import { MacWidgetSessionWriter } from '../mac/widgetSession'
import { command, nothing, request, type Channel } from './ipcHub'
import { optional, shaped } from './shapes'

const isSessionOrNone = (value: unknown): value is MacWidgetSession | null =>
  nothing(value) || (isRecord(value) && isText(value.accessToken ?? ''))

const namesFormat = shaped({ format: optional(isText) })
const isNotesRequest = (value: unknown): value is { format?: string } | void =>
  nothing(value) || namesFormat(value)

export function macChannels(needs: Pick<HostBasics, 'configuration' | 'desktop'>): readonly Channel[] {
  const widget = new MacWidgetSessionWriter(needs)
  return [
    command('mac-widget:session', isSessionOrNone, (session) => widget.updateSession(session), {
      isLogged: false,
    }),
    request('sync-apple-notes', isNotesRequest, notesFailure('unavailable'), (options) =>
      getAllNotes(needs.desktop.mac, options ? options.format : undefined),
    ),
  ]
}
