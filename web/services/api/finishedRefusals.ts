import { GoneText } from '@common/service/answer'
import type { Refused } from './outcome'

/**
 * Refusals that say: there is nothing left to do. The memo is gone, or its attachments are. A queued
 * change that meets one is finished, and the user need not hear of it.
 */
const FINISHED: readonly string[] = Object.values(GoneText)

export const shouldFinish = ({ message }: Pick<Refused, 'message'>): boolean =>
  FINISHED.includes(message.trim())
