/*
 * Shows an alert made of three translated texts, without waiting for it to be closed.
 */
import { messageBoxAlert } from '@web/kit'
import type { Translate } from '../card/times'

export function tellThatBasketIsFull(t: Translate): void {
  const say = (key: string) => t(`components.Memo.messages.float_memo_limit.${key}`)
  void messageBoxAlert(say('content'), { title: say('title'), confirmButtonText: say('confirm') })
}
