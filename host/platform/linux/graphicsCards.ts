/** How pages get onto the screen, which depends on the graphics cards. */
import { existsSync, readdirSync, readlinkSync } from 'node:fs'
import { basename } from 'node:path'

/**
 * Virtual machines have these. They pass for cards that draw, but windows stay blank with some of them, and others leave
 * the drawing to the processor.
 */
const VIRTUAL_DRIVER = /^(virtio|vmwgfx|faux)/

/** The drivers of the cards that draw: "i915", "amdgpu". What has no driver only passes for a card. */
export function cardDrivers(): string[] {
  const cards = existsSync('/dev/dri') ? readdirSync('/dev/dri') : []
  return cards
    .filter((name) => name.startsWith('renderD'))
    .map((name) => `/sys/class/drm/${name}/device/driver`)
    .filter(existsSync)
    .map((driver) => basename(readlinkSync(driver)))
}

/** What tells WebKit how to bring its pages onto the screen where the cards have these drivers. */
export function drawingVariables(drivers: string[]): NodeJS.ProcessEnv {
  // Without a graphics card, handing buffers to one only costs memory and time.
  if (drivers.every((driver) => VIRTUAL_DRIVER.test(driver))) return { WEBKIT_DISABLE_DMABUF_RENDERER: '1' }
  // NVIDIA's own driver draws, but can't hand its pictures on: windows would stay blank.
  if (drivers.includes('nvidia')) return { WEBKIT_DMABUF_RENDERER_FORCE_SHM: '1' }
  return {}
}
