import { join } from 'node:path'
import type * as Mediabunny from 'mediabunny'
import { launchChromium } from '../support/chromium'
import { projectFolder } from '../support/build'

/** Two seconds as a phone films them: 1920 × 1080 with the note to turn it upright, and a tone. In Base64. */
export async function filmPhoneVideo(colour = 'red'): Promise<string> {
  const browser = await launchChromium()
  try {
    const page = await browser.newPage()
    // Encoders exist only on a secure page.
    await page.route('https://film.example/', (route) =>
      route.fulfill({ contentType: 'text/html', body: '' }),
    )
    await page.goto('https://film.example/')
    await page.addScriptTag({
      path: join(projectFolder, 'node_modules/mediabunny/dist/bundles/mediabunny.cjs'),
    })
    return await page.evaluate(async (colour) => {
      const library = (window as unknown as { Mediabunny: typeof Mediabunny }).Mediabunny
      const target = new library.BufferTarget()
      const output = new library.Output({ format: new library.MovOutputFormat(), target })
      const canvas = new OffscreenCanvas(1920, 1080)
      const pictures = new library.CanvasSource(canvas, { codec: 'avc', bitrate: 500_000 })
      const sound = new library.AudioBufferSource({ codec: 'pcm-s16' })
      output.addVideoTrack(pictures, { rotation: 90 })
      output.addAudioTrack(sound)
      await output.start()
      const pen = canvas.getContext('2d')!
      for (let frame = 0; frame < 10; frame++) {
        // Turned upright, this half is the upper one.
        pen.fillStyle = colour
        pen.fillRect(0, 0, 960, 1080)
        pen.fillStyle = 'blue'
        pen.fillRect(960, 0, 960, 1080)
        await pictures.add(frame / 5, 1 / 5)
      }
      const tone = new AudioBuffer({ length: 90_000, sampleRate: 48_000 })
      tone.copyToChannel(
        Float32Array.from({ length: tone.length }, (_, at) => Math.sin(at / 20) / 2),
        0,
      )
      await sound.add(tone)
      await output.finalize()
      return btoa(Array.from(new Uint8Array(target.buffer!), (byte) => String.fromCharCode(byte)).join(''))
    }, colour)
  } finally {
    await browser.close()
  }
}
