/** Videos are read and transcoded in a worker, so that typing goes on meanwhile. Each job has one of its own. */
import { VideoError } from './videoRecords'
import type { VideoJobs } from './videoWorker'

type Result<Name extends keyof VideoJobs> = Awaited<ReturnType<VideoJobs[Name]>>

export function askVideoWorker<Name extends keyof VideoJobs>(
  name: Name,
  job: Parameters<VideoJobs[Name]>[0],
  signal?: AbortSignal,
): Promise<Result<Name>> {
  const worker = new Worker(new URL('./videoWorker.ts', import.meta.url), { type: 'module' })
  return new Promise<Result<Name>>((resolve, reject) => {
    const stop = () => reject(new VideoError('failed', '', true))
    if (signal?.aborted) return stop()
    signal?.addEventListener('abort', stop)
    // The worker did not load, which says nothing about the video.
    worker.onerror = stop
    worker.onmessage = ({ data }: MessageEvent<{ result: Result<Name> } | { error: string }>) =>
      'error' in data ? reject(new Error(data.error)) : resolve(data.result)
    worker.postMessage({ name, job })
  }).finally(() => worker.terminate())
}
