/**
 * In the client's web view `AudioData.copyTo` kills the page's process when it has nothing to convert, which is how
 * sound is read for encoding. So floating-point samples take the way over whole numbers there.
 */
export function mendAudioCopy(): void {
  if (typeof AudioData === 'undefined' || /chrome|firefox/i.test(navigator.userAgent)) return
  const { copyTo } = AudioData.prototype
  AudioData.prototype.copyTo = function (this: AudioData, target, options) {
    const { format = this.format, planeIndex, frameOffset = 0 } = options
    if (!format?.startsWith('f32')) return copyTo.call(this, target, options)
    const channels = this.numberOfChannels
    const all = new Int32Array(this.numberOfFrames * channels)
    copyTo.call(this, all, { planeIndex: 0, format: 's32' })
    const step = format === 'f32' ? 1 : channels
    const length = ((options.frameCount ?? this.numberOfFrames - frameOffset) * channels) / step
    const samples = ArrayBuffer.isView(target)
      ? new Float32Array(target.buffer, target.byteOffset, length)
      : new Float32Array(target, 0, length)
    for (let at = 0; at < length; at++)
      samples[at] = all[frameOffset * channels + planeIndex + at * step]! / 2 ** 31
  }
}
