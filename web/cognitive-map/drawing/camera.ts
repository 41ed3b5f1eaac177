import type { Spot } from '../mapModel'

const STEEPEST = (66 * Math.PI) / 180

/**
 * Where the map is seen from. `project` is the one formula for labels, picking and the 2D view; the shaders of the
 * terrain repeat it. Positions are in map units, the screen is in CSS pixels.
 */
export class Camera {
  width = 1
  height = 1
  centre: Spot = { x: 0, y: 0 }
  /** Pixels for a map unit at a zoom of 1. */
  baseScale = 1
  zoom = 1
  /** Radians, clockwise. */
  bearing = 0
  pitch01 = 0
  /** 1 as terrain and 0 as a flat map, which has neither height nor tilt nor bearing. */
  lift = 0

  get lens() {
    const [turn, tilt] = [this.bearing * this.lift, this.pitch01 * STEEPEST * this.lift]
    return {
      turnCos: Math.cos(turn),
      turnSin: Math.sin(turn),
      tiltCos: Math.cos(tilt),
      tiltSin: Math.sin(tilt),
      scale: this.baseScale * this.zoom,
      // The eye draws back as the zoom grows, so that it never enters a mountain.
      distance: 2 * this.height * Math.max(1, this.zoom / 3),
    }
  }

  /** Null for what lies behind the eye. */
  project({ x, y }: Spot, height = 0, lens = this.lens): Spot | null {
    const { turnCos, turnSin, tiltCos, tiltSin, scale, distance } = lens
    const [east, south, up] = [x - this.centre.x, y - this.centre.y, height * this.lift]
    const forward = east * turnSin + south * turnCos
    const depth = 1 - ((forward * tiltSin + up * tiltCos) * scale) / distance
    if (depth < 0.1) return null
    return {
      x: this.width / 2 + ((east * turnCos - south * turnSin) * scale) / depth,
      y: this.height / 2 + ((forward * tiltCos - up * tiltSin) * scale) / depth,
    }
  }

  /** The place at sea level under a pixel. */
  groundAt({ x, y }: Spot): Spot {
    const { turnCos, turnSin, tiltCos, tiltSin, scale, distance } = this.lens
    const down = y - this.height / 2
    const forward = down / (scale * Math.max(0.1, tiltCos + (down * tiltSin) / distance))
    const right = (x - this.width / 2) * (1 / scale - (forward * tiltSin) / distance)
    return {
      x: this.centre.x + right * turnCos + forward * turnSin,
      y: this.centre.y - right * turnSin + forward * turnCos,
    }
  }

  /** Moves the map so that this place lies under that pixel. */
  hold(place: Spot, pixel: Spot): void {
    const now = this.groundAt(pixel)
    this.centre = { x: this.centre.x + place.x - now.x, y: this.centre.y + place.y - now.y }
  }
}
