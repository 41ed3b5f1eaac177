import { askForBaseline } from './askForBaseline'
import { mendAudioCopy } from './mendAudioCopy'
import { mendFrameDrawing } from './mendFrameDrawing'
import { isUsableVideo, prepareVideoUpload } from './prepareVideoUpload'

/** Whoever only wants the worker's script fetched asks `isLoaded`. */
const jobs = { isUsableVideo, prepareVideoUpload, isLoaded: () => true }
export type VideoJobs = typeof jobs

mendAudioCopy()
mendFrameDrawing()
askForBaseline()

self.onmessage = async ({ data }: MessageEvent<{ name: keyof VideoJobs; job: never }>) => {
  try {
    const result = await jobs[data.name](data.job)
    self.postMessage({ result }, { transfer: typeof result === 'object' && result.copy ? [result.copy] : [] })
  } catch (error) {
    self.postMessage({ error: String(error) })
  }
}
