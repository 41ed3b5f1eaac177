interface Follower {
  /** How far the pointer is from where it was pressed. */
  move(dx: number, dy: number): void
  end(): void
}

/**
 * Follows a press until it ends. The pressed element holds the pointer meanwhile: its cursor stays, no text is
 * selected, and the listeners go with it.
 */
export function followPointer(press: PointerEvent, { move, end }: Follower): void {
  const handle = press.currentTarget as HTMLElement
  const listening = new AbortController()
  const { signal } = listening
  press.preventDefault()
  handle.setPointerCapture(press.pointerId)
  handle.addEventListener(
    'pointermove',
    ({ clientX, clientY }) => move(clientX - press.clientX, clientY - press.clientY),
    { signal },
  )
  const finish = () => {
    listening.abort()
    end()
  }
  for (const name of ['pointerup', 'pointercancel', 'lostpointercapture'])
    handle.addEventListener(name, finish, { signal })
  window.addEventListener('blur', finish, { signal })
}
