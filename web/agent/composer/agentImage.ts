/** The service reads JPEG, PNG, GIF and WebP. Any other picture that the web view can decode goes as a JPEG. */

export const IMAGE_ACCEPT = 'image/jpeg,image/png,image/gif,image/webp,image/heic,image/heif,.heic,.heif'

const DIRECT_TYPE = /^image\/(jpe?g|png|gif|webp)$/i
const JPEG_QUALITY = 0.92

type Decoded = ImageBitmap | HTMLImageElement

const isHeicImage = ({ type, name }: File): boolean =>
  /^image\/hei[cf]$/i.test(type) || /\.hei[cf]$/i.test(name)

const isSupportedImage = ({ type, name }: File): boolean =>
  /^image\//i.test(type) || /\.(jpe?g|png|gif|webp|hei[cf])$/i.test(name)

export const firstSupportedImage = (files: Iterable<File> | null | undefined): File | undefined =>
  [...(files ?? [])].find(isSupportedImage)

const replaceExtension = (name: string, extension: string): string =>
  `${name.replace(/\.[^.]*$/, '') || 'image'}.${extension}`

async function decodeImage(file: Blob): Promise<Decoded> {
  try {
    return await createImageBitmap(file)
  } catch {
    // An element reads some formats that the bitmap decoder does not, SVG for one.
    const image = Object.assign(new Image(), { src: URL.createObjectURL(file) })
    try {
      await image.decode()
      return image
    } catch {
      throw new Error('image decode failed')
    } finally {
      URL.revokeObjectURL(image.src)
    }
  }
}

async function encodeJpeg(image: Decoded): Promise<Blob> {
  const { width, height } = image
  if (!width || !height) throw new Error('invalid image size')
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')
  if (!context) throw new Error('canvas unavailable')
  // What is transparent would come out black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  context.drawImage(image, 0, 0)
  const jpeg = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', JPEG_QUALITY))
  if (!jpeg) throw new Error('toBlob failed')
  return jpeg
}

export async function normalizeAgentImage(file: File): Promise<{ file: File; fileName: string }> {
  const { type, name } = file
  if (!isHeicImage(file)) {
    if (!isSupportedImage(file) || (type && !/^image\//i.test(type))) throw new Error('unsupported_image')
    if (!type || DIRECT_TYPE.test(type))
      return { file, fileName: name || `image.${/png|gif|webp/.exec(type)?.[0] ?? 'jpg'}` }
  }
  const image = await decodeImage(file)
  try {
    const fileName = replaceExtension(name, 'jpg')
    return { file: new File([await encodeJpeg(image)], fileName, { type: 'image/jpeg' }), fileName }
  } finally {
    if ('close' in image) image.close()
  }
}
