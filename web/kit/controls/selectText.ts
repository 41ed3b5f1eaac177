import { host } from '@web/services'

type Field = HTMLInputElement | HTMLTextAreaElement

/**
 * Selects what a field holds, as for a name that is about to be replaced.
 *
 * The client's web view tells an input method where a caret stands, but not where a selection does: its list of words
 * would open at the last caret. So there is a caret for two frames, unless a key comes before.
 */
export function selectText(field: Field): void {
  field.select()
  if (host.kind !== 'desktop' || !field.value) return
  field.setSelectionRange(0, 0)
  const waiting = new AbortController()
  const { signal } = waiting
  const finish = () => {
    if (!signal.aborted) field.select()
    waiting.abort()
  }
  field.addEventListener('keydown', finish, { signal, capture: true })
  for (const leaving of ['pointerdown', 'blur'])
    field.addEventListener(leaving, () => waiting.abort(), { signal })
  requestAnimationFrame(() => requestAnimationFrame(finish))
}
