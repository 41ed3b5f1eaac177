import { isTooLarge } from '@web/services'

const QUALITY = 0.85

/** A picture as a `data:` address, made smaller where it is wider than it will ever be shown. */
export function scaledPicture(picture: HTMLImageElement, widest: number, type: 'jpeg' | 'png'): string {
  const scale = Math.min(widest / picture.naturalWidth, 1)
  const canvas = document.createElement('canvas')
  canvas.width = Math.ceil(picture.naturalWidth * scale)
  canvas.height = Math.ceil(picture.naturalHeight * scale)
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#fff'
  if (type === 'jpeg') pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL(`image/${type}`, QUALITY)
}

const IMAGE_TIMEOUT_MS = 10_000

/** Loads a picture so that it may be drawn. Rejects for one that is not there in time, is none, or is too large. */
export function loadPicture(address: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const picture = new Image()
    const fail = () => reject(new Error('The picture did not load'))
    const timer = setTimeout(fail, IMAGE_TIMEOUT_MS)
    picture.crossOrigin = 'anonymous'
    picture.onerror = fail
    picture.onload = () => {
      clearTimeout(timer)
      if (isTooLarge(picture)) fail()
      else resolve(picture)
    }
    picture.src = address
  })
}
