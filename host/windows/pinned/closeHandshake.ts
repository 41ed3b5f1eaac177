/**
 * A pinned window closes only when its page agrees, so that no edit is lost:
 *
 *   close request -> page asked -> "close-ready"                              -> closed
 *                               -> "unsaved" -> user asked -> page saves or discards -> closed
 *
 * At each step the close can be called off, and a page that doesn't answer keeps its window unless it hangs.
 */
import type { CloseDecision } from '@common/host/windowMessages'
import type { HostBasics } from '../../basics'
import { EnhancedLogger } from '../../log/logging'
import type { DesktopWindow } from '../../platform/desktop'

const ANSWER_WITHIN = 1500
const SAVED_WITHIN = 30_000
/** In the order of the buttons. */
const DECISIONS: readonly CloseDecision[] = ['save', 'discard', 'cancel']

const log = new EnhancedLogger('app')

export type HandshakeNeeds = Pick<HostBasics, 'desktop' | 'shared' | 'translator'>

export class CloseHandshake {
  private step: 'none' | 'page-asked' | 'user-asked' | 'decided' = 'none'
  private timer: NodeJS.Timeout | undefined
  private isHanging = false

  constructor(
    private readonly win: DesktopWindow,
    private readonly needs: HandshakeNeeds,
  ) {
    win.on('close-request', () => this.requestClose())
    win.on('page-responsive', (isResponsive) => (this.isHanging = !isResponsive))
    win.on('page-crashed', () => (this.step === 'page-asked' ? this.confirmClose() : this.cancelClose()))
    win.on('closed', () => this.cancelClose())
  }

  requestClose(): void {
    if (this.needs.shared.isAppQuitting) return this.win.destroy()
    if (this.step !== 'none') return
    this.step = 'page-asked'
    this.timer = setTimeout(() => {
      log.warn('[pinWindow] before-close unanswered', { id: this.win.id, isDead: this.isHanging })
      if (this.isHanging) this.confirmClose()
      else this.cancelClose()
    }, ANSWER_WITHIN)
    this.win.send('pin-window:before-close', undefined)
  }

  confirmClose(): void {
    if (this.step !== 'none') this.win.destroy()
  }

  cancelClose(): void {
    clearTimeout(this.timer)
    this.step = 'none'
  }

  async askUnsavedDecision(): Promise<void> {
    if (this.step !== 'page-asked') return
    clearTimeout(this.timer)
    this.step = 'user-asked'
    const action = await this.askUser()
    // The window or its page may be gone by now.
    if (this.step !== 'user-asked') return
    log.info('[pinWindow] unsaved decision', action)
    this.step = action === 'cancel' ? 'none' : 'decided'
    if (this.step === 'decided') this.timer = setTimeout(() => this.cancelClose(), SAVED_WITHIN)
    this.win.send('pin-window:close-decision', { action })
  }

  private async askUser(): Promise<CloseDecision> {
    const t = (name: string): string => this.needs.translator.$t(`floatWindow.${name}`)
    try {
      const { button } = await this.needs.desktop.dialogs.showMessage(
        {
          kind: 'warning',
          message: t('unsavedCloseMessage'),
          detail: t('unsavedCloseDetail'),
          buttons: [t('saveAndClose'), t('discardChanges'), t('cancel')],
          defaultButton: 0,
          cancelButton: 2,
        },
        this.win,
      )
      return DECISIONS[button] ?? 'cancel'
    } catch (error) {
      log.error('[pinWindow] unsaved dialog failed', error)
      return 'cancel'
    }
  }
}
