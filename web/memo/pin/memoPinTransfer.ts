/**
 * One memo is pinned at a time. Pinning another one takes the pin from the first, puts that into the basket
 * and offers to undo both. Several pinned memos can still come from other clients; then the user has to unpin one first.
 */
import { DBUtil, isLocalSlug, type MemoRecord } from '@web/data'
import { useSnackbar } from '@web/kit'
import { environment, eventBus } from '@web/services'
import { useMemoFloatStore } from '@web/store/modules/memoFloat'
import type { Translate } from '../card/times'
import { tellThatBasketIsFull } from './basketIsFull'
import { preparePinFlight } from './pinFlight'

type Named = Pick<MemoRecord, 'slug'>

interface PinTransfer {
  account: unknown
  pinned: Named
  previous: Named
  /** It was not in the basket before. */
  addedToFloat: boolean
}

const UNDO_OFFERED_MS = 5000

/** A second click while a pin moves does nothing. */
let isBusy = false
/** The last transfer, while it can be undone. */
let lastTransfer: PinTransfer | null = null

/** A memo was pinned or unpinned in another way: what the snackbar offers to undo is past. */
export const forgetPinTransfer = (): void => void (lastTransfer = null)

/** Moves the pin, or leaves it where it was. */
async function swap(from: Named, to: Named): Promise<boolean> {
  if (!(await DBUtil.unpinMemo(from))) return false
  if (await DBUtil.pinMemo(to)) return true
  await DBUtil.pinMemo(from)
  return false
}

interface PinOptions {
  t: Translate
  /** Whose memos they are. */
  account: () => unknown
  /** The memo is pinned; another may have lost its pin to it. */
  onPinned: (previous?: Pick<MemoRecord, 'slug' | 'pin'>) => void
}

export async function pinMemoWithTransfer(memo: Named, { t, account, onPinned }: PinOptions): Promise<void> {
  if (isBusy) return
  const snackbar = useSnackbar()
  const basket = useMemoFloatStore()
  const say = (key: string) => t(`components.Memo.messages.${key}`)
  if (isLocalSlug(memo.slug)) return void snackbar.error(say('offline_memo_reject'))

  async function pin() {
    const others = (await DBUtil.getPinnedMemoSlugs()).filter((slug) => slug !== memo.slug)
    const [previousSlug] = others
    if (!previousSlug) {
      if (!(await DBUtil.pinMemo(memo))) return void snackbar.error(say('pin_failed'))
      forgetPinTransfer()
      onPinned()
      return void snackbar.success(say('pin_success'))
    }
    const previous = { slug: previousSlug }
    if (others.length > 1 || isLocalSlug(previousSlug)) return void snackbar.error(say('pin_failed'))
    const owner = account()
    await basket.ensureServerListLoaded()
    if (account() !== owner) return void snackbar.error(say('pin_transfer_failed'))
    if (!basket.hasRoomFor(previousSlug)) return tellThatBasketIsFull(t)

    const transfer = {
      account: owner,
      pinned: memo,
      previous,
      addedToFloat: !basket.memoSlugs.includes(previousSlug),
    }
    const flight = preparePinFlight(previousSlug, memo.slug)
    let isMoved = false
    try {
      isMoved = await swap(previous, memo)
      if (!isMoved) return void snackbar.error(say('pin_transfer_failed'))
      await basket.addMemoToFloat(previousSlug)
    } finally {
      if (isMoved) flight.play()
      else flight.cancel()
    }
    lastTransfer = transfer
    onPinned({ ...previous, pin: 0 })
    eventBus.emit('load-memos')
    snackbar.success(say('pin_transfer_success'), {
      duration: UNDO_OFFERED_MS,
      buttonText: say('undo'),
      onButtonClick: () => void alone(() => undo(transfer), 'pin_transfer_changed'),
    })
  }

  async function undo(transfer: PinTransfer) {
    const { pinned, previous } = transfer
    const slugs = await DBUtil.getPinnedMemoSlugs()
    const isAsLeft = slugs.length === 1 && slugs[0] === pinned.slug
    if (
      lastTransfer !== transfer ||
      account() !== transfer.account ||
      !isAsLeft ||
      !(await swap(pinned, previous))
    )
      return void snackbar.error(say('pin_transfer_changed'))
    forgetPinTransfer()
    if (transfer.addedToFloat) await basket.removeMemo(previous.slug)
    eventBus.emit('load-memos')
    snackbar.success(say('pin_transfer_undone'))
  }

  async function alone(change: () => Promise<void>, failure: string) {
    if (isBusy) return void snackbar.error(say(failure))
    isBusy = true
    try {
      await change()
    } catch (error) {
      environment.log.error('[memoPinTransfer] failed', error)
      snackbar.error(say(failure))
    } finally {
      isBusy = false
    }
  }

  await alone(pin, 'pin_transfer_failed')
}
