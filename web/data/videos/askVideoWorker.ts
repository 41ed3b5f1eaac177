/** Videos are read and transcoded in a worker, so that typing goes on meanwhile. Each job has one of its own. */
import { VideoError } from './videoRecords'
import type { VideoJobs } from './videoWorker'

type Result<Name extends keyof VideoJobs> = Awaited<ReturnType<VideoJobs[Name]>>

export async function askVideoWorker<Name extends keyof VideoJobs>(
  name: Name,
  job: Parameters<VideoJobs[Name]>[0],
  signal?: AbortSignal,
): Promise<Result<Name>> {
  const { default: VideoWorker } = await import('./videoWorker?worker&inline').catch(() => {
    // That says nothing about the video.
    throw new VideoError('failed', '', true)
  })
  const worker = new VideoWorker()
  return new Promise<Result<Name>>((resolve, reject) => {
    const stop = () => reject(new VideoError('failed', '', true))
    if (signal?.aborted) return stop()
    signal?.addEventListener('abort', stop)
    worker.onerror = stop
    worker.onmessage = ({ data }: MessageEvent<{ result: Result<Name> } | { error: string }>) =>
      'error' in data ? reject(new Error(data.error)) : resolve(data.result)
    worker.postMessage({ name, job })
  }).finally(() => worker.terminate())
}
