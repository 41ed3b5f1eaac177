/**
 * An edit that is not saved yet, of something that other devices change too: a document, or a perspective. It outlasts
 * closing its view and quitting.
 *
 * It never hides a newer version, and never writes over one unseen. The newer one shows, and the edit waits beside it
 * as `earlier` until its user has chosen.
 */
import { ref, watch, type Ref } from 'vue'
import { isRecord, parseJson, type Check } from '@common/checks'
import { pageStorage } from './pageStorage'

export interface UnsavedEdit<Value> {
  /** The version that the user began with. */
  over: Value
  text: Value
  /** An edit of a version that is no more: it was made anew, or changed on another device. */
  earlier: Value | null
}

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/** The edit as it stands to this version, which may be another one than the user began with. */
export function readUnsavedEdit<Value>(
  stored: string | null,
  current: Value,
  isValue: Check<Value>,
): UnsavedEdit<Value> | null {
  if (stored === null) return null
  const kept = parseJson(stored)
  // Older clients kept the value alone: a text as it is, all else as JSON.
  if (!isRecord(kept) || !isValue(kept.text)) {
    const earlier = [stored, kept].find(isValue)
    return earlier === undefined ? null : { over: current, text: current, earlier }
  }
  const { over, text } = kept
  const earlier = isValue(kept.earlier) ? kept.earlier : null
  if (isSame(over, current)) return { over: current, text, earlier }
  // The new version may be this very edit, whose answer was lost.
  const isSettled = isSame(text, over) || isSame(text, current)
  return { over: current, text: current, earlier: isSettled ? earlier : text }
}

/**
 * For whoever saves an edit: the service has this much of it now. Answers whether that was all. What was typed
 * meanwhile stays an edit, of the version that was saved.
 */
export function settleUnsavedEdit<Value>(
  key: string,
  saved: Value,
  /** `valueOf` brings a kept value into the form in which it is saved. */
  { valueOf, keepsEarlier = false }: { valueOf: (kept: unknown) => Value; keepsEarlier?: boolean },
): boolean {
  const kept = parseJson(pageStorage.get(key))
  const isAll = !isRecord(kept) || isSame(valueOf(kept.text), saved)
  const isLeft = !isAll || (keepsEarlier && isRecord(kept) && !!kept.earlier)
  pageStorage.set(key, isLeft ? JSON.stringify({ ...kept, over: saved }) : null)
  return isAll
}

interface Edited<Value> {
  /** Begins with "draft:". */
  key: string
  /** The latest version that is known here. */
  current: () => Value
  isValue: Check<Value>
  /** Whether the edit is worth keeping; else whatever differs is. */
  isChanged?: (text: Value, current: Value) => boolean
}

export function useUnsavedEdit<Value>({ key, current, isValue, isChanged }: Edited<Value>) {
  const kept = readUnsavedEdit(pageStorage.get(key), current(), isValue)
  const text = ref(kept?.text ?? current()) as Ref<Value>
  const earlier = ref(kept?.earlier ?? null) as Ref<Value | null>

  function keep() {
    const edit: UnsavedEdit<Value> = { over: current(), text: text.value, earlier: earlier.value }
    const isWorthIt = edit.earlier !== null || (isChanged ?? differ)(edit.text, edit.over)
    pageStorage.set(key, isWorthIt ? JSON.stringify(edit) : null)
  }
  watch([text, earlier], keep, { deep: true, flush: 'sync' })

  return {
    text,
    earlier,
    /** Whether an edit was there already. */
    wasKept: kept !== null,
    /** Pressed again, it brings the other text back. */
    swapVersions() {
      const shown = text.value
      text.value = earlier.value!
      earlier.value = shown
    },
    /** Somebody else has changed what is edited. */
    showNewer() {
      earlier.value = text.value
      text.value = current()
    },
    forget: () => pageStorage.remove(key),
  }
}

const differ = (a: unknown, b: unknown) => !isSame(a, b)
