import { host } from '@web/services'

/**
 * A switch that both host and store keep. The host's value counts, unless it arrives after the user has chosen.
 * Answers the function that changes both.
 */
export function useHostFlag(
  question: 'getNewNoteCloseAfterPublish' | 'getAppStartup' | 'getDisableSystemProxy',
  keep: (isOn: boolean) => void,
  tellHost: (isOn: boolean) => void,
): (isOn: boolean) => void {
  let isTouched = false
  if (host.kind === 'desktop')
    host.request(question).then(
      (answer) => typeof answer === 'boolean' && !isTouched && keep(answer),
      (error: unknown) => console.error(`${question} failed`, error),
    )
  return (isOn) => {
    isTouched = true
    keep(isOn)
    tellHost(isOn)
  }
}
