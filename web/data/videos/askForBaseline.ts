/**
 * H.264 is written in the Baseline profile, which every player knows. The conversion has no option for it and would
 * take the High profile outside WebKit, so the worker's encoder is told directly. The level stays as it was chosen.
 */
export function askForBaseline(): void {
  if (typeof VideoEncoder === 'undefined') return
  const inBaseline = (config: VideoEncoderConfig) => ({
    ...config,
    codec: config.codec.replace(/^avc1\.6400/, 'avc1.4200'),
  })
  const { isConfigSupported } = VideoEncoder
  const { configure } = VideoEncoder.prototype
  VideoEncoder.isConfigSupported = (config) => isConfigSupported.call(VideoEncoder, inBaseline(config))
  VideoEncoder.prototype.configure = function (this: VideoEncoder, config) {
    configure.call(this, inBaseline(config))
  }
}
