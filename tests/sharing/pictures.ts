/**
 * Runs in a page. The share of two screenshots, as Base64, that differs plainly. They are compared coarsely: the
 * picture of a card is twice as fine as the screen, so its edges are never quite the same.
 */
export async function differenceOf(shots: string[]): Promise<number> {
  const COARSER = 4
  const [one, other] = await Promise.all(
    shots.map(async (shot) => {
      const picture = Object.assign(new Image(), { src: `data:image/png;base64,${shot}` })
      await picture.decode()
      const { width, height } = picture
      const pen = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!
      pen.drawImage(picture, 0, 0)
      const { data } = pen.getImageData(0, 0, width, height)
      const columns = Math.ceil(width / COARSER)
      const cells = new Float32Array(columns * Math.ceil(height / COARSER))
      for (let y = 0; y < height; y++)
        for (let x = 0; x < width; x++)
          cells[Math.floor(y / COARSER) * columns + Math.floor(x / COARSER)]! +=
            data[(y * width + x) * 4 + 1]! / COARSER ** 2
      return cells
    }),
  )
  return one!.filter((shade, place) => Math.abs(shade - other![place]!) > 60).length / one!.length
}

export const STYLES = [
  '日签',
  '票根',
  '手札',
  '备忘',
  '素白',
  '空笺',
  '墨色',
  '断章',
  '生花',
  '黑金',
  '旧页',
  '浮光',
]

/** Without a graphics card, blurring the page behind a sheet takes longer than all the rest. */
export const WITHOUT_BLUR = ':root { --sheet-backdrop-filter: none !important }'
