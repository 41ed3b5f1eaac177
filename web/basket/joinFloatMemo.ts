/*
 * Adds one memo to the float store in a fixed order: the server list is awaited, then room is
 * checked, and a full basket ends in a message instead of an add.
 */
import type { MemoRecord } from '@web/data'
import { useSnackbar } from '@web/kit'
import { tellThatBasketIsFull } from '@web/memo'
import { eventTracker } from '@web/services'
import { translate } from '@web/shell/i18n'
import { useMemoFloatStore } from '@web/store/modules/memoFloat'

export async function joinFloatMemo({ slug }: MemoRecord): Promise<void> {
  const basket = useMemoFloatStore()
  // Counted before the room check, so a refused attempt is tracked too.
  eventTracker.track('memo_float_add')
  await basket.ensureServerListLoaded()
  if (!basket.hasRoomFor(slug)) return tellThatBasketIsFull(translate)
  await basket.addMemoToFloat(slug)
  useSnackbar().success(translate('components.Memo.messages.join_float_memo_success'), {
    buttonText: translate('components.Memo.messages.join_float_memo'),
    onButtonClick: () => basket.openMemoFloat(),
  })
}
