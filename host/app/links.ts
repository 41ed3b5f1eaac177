/*
 * Decides what becomes of an address that should leave the client. One of the client's own links
 * goes to the callback given to the constructor; the rest must first pass `mayOpen`, which
 * refuses, agrees or asks the user. Only after a yes does the desktop's shell get the address, and
 * a failure there ends in an error box.
 */
import { openableScheme } from '@common/outsideLinks'
import { EnhancedLogger } from '../log/logging'
import type { Desktop, DesktopWindow } from '../platform/desktop'
import type { Translator } from '../translator'
import { isOwnLink } from './singleInstance'

const log = new EnhancedLogger('message')

/** What the browser and the mail program of the user open; nothing of it can start another program. */
const OPENED_AT_ONCE = ['http:', 'https:', 'mailto:']

/** Opens addresses outside the client. */
export class LinkOpener {
  constructor(
    private readonly desktop: Desktop,
    private readonly translator: Translator,
    private readonly openOwnLink: (link: string) => void,
  ) {}

  async open(address: string, from?: DesktopWindow): Promise<void> {
    log.info('openUrl', withoutQuery(address))
    if (isOwnLink(address)) return this.openOwnLink(address)
    // The order counts: after a refusal or a cancel the shell is not called and no error box
    // appears, since the box is for a shell that answers false.
    if ((await this.mayOpen(address, from)) && !(await this.desktop.shell.openAddress(address))) {
      log.error('openUrl error', withoutQuery(address))
      const { $t } = this.translator
      await this.desktop.dialogs.showMessage(
        {
          kind: 'error',
          title: $t('hostBoxes.openUrlFailed.title'),
          message: $t('hostBoxes.openUrlFailed.message'),
          buttons: [$t('common.confirm')],
        },
        from,
      )
    }
  }

  private async mayOpen(address: string, from?: DesktopWindow): Promise<boolean> {
    const scheme = openableScheme(address)
    if (scheme === null) {
      log.warn('openUrl refused', withoutQuery(address))
      return false
    }
    // The list holds schemes with their colon, so `https:` matches and `https` would not.
    if (OPENED_AT_ONCE.includes(scheme)) return true
    const { $t } = this.translator
    const { button } = await this.desktop.dialogs.showMessage(
      {
        kind: 'question',
        message: $t('hostBoxes.openOtherProgram.message'),
        detail: address,
        buttons: [$t('common.cancel'), $t('hostBoxes.openOtherProgram.open')],
        defaultButton: 0,
        cancelButton: 0,
      },
      from,
    )
    // The answer is an index into `buttons`: 0 is cancel, 1 is open. Reordering the buttons means
    // changing this number and both defaults above.
    return button === 1
  }
}

/** What follows the path may hold a code or a signature. */
const withoutQuery = (address: string) => address.replace(/[?#].*/s, '')
