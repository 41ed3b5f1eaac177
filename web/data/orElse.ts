import type { DataContext } from './context'

/** For what views can do without: a failure is logged, and answered with something neutral. */
export async function orElse<Result>(
  { services }: DataContext,
  message: string,
  neutral: Result,
  step: () => Promise<Result>,
): Promise<Result> {
  try {
    return await step()
  } catch (error) {
    services.environment.log.error(message, error)
    return neutral
  }
}
