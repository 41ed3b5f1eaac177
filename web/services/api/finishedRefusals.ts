import type { Refused } from './outcome'

/**
 * Refusals that say: there is nothing left to do. The memo is gone, or its attachments are. A queued
 * change that meets one is finished, and the user need not hear of it.
 */
const FINISHED = ['没有找到 memo', 'file_ids 中存在无效或已删除的附件']

export const shouldFinish = ({ message }: Pick<Refused, 'message'>): boolean =>
  FINISHED.includes(message.trim())
