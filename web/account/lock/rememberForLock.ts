import { whenIdle } from '@web/services'

/** The lock may need it where there is no connection. The first view comes first. */
export const rememberForLock = (password: string) =>
  whenIdle(async () => (await import('./knownPassword')).rememberPassword(password))
