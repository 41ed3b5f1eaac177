import { onScopeDispose, ref } from 'vue'

const FFT_SIZE = 256

/** Records the microphone until it is stopped, or its view goes. `volume` runs from 0 to 1. */
export function useAudioRecorder() {
  const isRecording = ref(false)
  const audioUrl = ref<string>()
  const volume = ref(0)
  let stop: (() => void) | null = null
  let isGone = false

  async function startRecording() {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true }).catch(() => null)
    const release = () => stream?.getTracks().forEach((track) => track.stop())
    if (!stream || isGone || isRecording.value) return release()

    const context = new AudioContext()
    const analyser = new AnalyserNode(context, { fftSize: FFT_SIZE })
    // Taken straight from the microphone, the desktop's web view records nothing.
    const out = context.createMediaStreamDestination()
    context.createMediaStreamSource(stream).connect(analyser).connect(out)

    const levels = new Uint8Array(analyser.frequencyBinCount)
    let frame = requestAnimationFrame(function measure() {
      analyser.getByteFrequencyData(levels)
      volume.value = levels.reduce((sum, level) => sum + level, 0) / levels.length / 255
      frame = requestAnimationFrame(measure)
    })

    const parts: Blob[] = []
    const recorder = new MediaRecorder(out.stream)
    recorder.ondataavailable = ({ data }) => data.size && parts.push(data)
    recorder.onstop = () => {
      void context.close()
      if (audioUrl.value) URL.revokeObjectURL(audioUrl.value)
      if (!isGone)
        audioUrl.value = URL.createObjectURL(new Blob(parts, { type: parts[0]?.type || 'audio/webm' }))
    }
    recorder.start()
    isRecording.value = true
    stop = () => {
      recorder.stop()
      release()
      cancelAnimationFrame(frame)
    }
  }

  function stopRecording() {
    stop?.()
    stop = null
    isRecording.value = false
  }

  onScopeDispose(() => {
    isGone = true
    stopRecording()
  })
  return { isRecording, audioUrl, volume, startRecording, stopRecording }
}
