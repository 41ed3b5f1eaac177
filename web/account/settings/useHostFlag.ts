import { host } from '@web/services'

const FAILURES = {
  getNewNoteCloseAfterPublish: 'Failed to load newNoteCloseAfterPublish setting:',
  getAppStartup: 'Failed to load appStartup setting:',
  getDisableSystemProxy: 'Failed to load disableSystemProxy setting:',
}

/**
 * A switch that both host and store keep. The host's value counts, unless it arrives after the user has chosen.
 * Answers the function that changes both.
 */
export function useHostFlag(
  question: keyof typeof FAILURES,
  keep: (isOn: boolean) => void,
  tellHost: (isOn: boolean) => void,
): (isOn: boolean) => void {
  let isTouched = false
  if (host.kind === 'desktop')
    host.request(question).then(
      (answer) => typeof answer === 'boolean' && !isTouched && keep(answer),
      (error: unknown) => console.error(FAILURES[question], error),
    )
  return (isOn) => {
    isTouched = true
    keep(isOn)
    tellHost(isOn)
  }
}
