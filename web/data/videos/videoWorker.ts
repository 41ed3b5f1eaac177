import { mendAudioCopy } from './mendAudioCopy'
import { isUsableVideo, prepareVideoUpload } from './prepareVideoUpload'

const jobs = { isUsableVideo, prepareVideoUpload }
export type VideoJobs = typeof jobs

mendAudioCopy()

self.onmessage = async ({ data }: MessageEvent<{ name: keyof VideoJobs; job: never }>) => {
  try {
    const result = await jobs[data.name](data.job)
    self.postMessage({ result }, { transfer: typeof result === 'object' && result.copy ? [result.copy] : [] })
  } catch (error) {
    self.postMessage({ error: String(error) })
  }
}
