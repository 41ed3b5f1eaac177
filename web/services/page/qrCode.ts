import { renderSVG, type QrCodeGenerateSvgOptions } from 'uqr'

/** The code as a picture for an `<img>`; empty for a text that no code can hold. */
export function qrCode(text: string, options: QrCodeGenerateSvgOptions = {}): string {
  try {
    return `data:image/svg+xml,${encodeURIComponent(renderSVG(text, options))}`
  } catch {
    return ''
  }
}
