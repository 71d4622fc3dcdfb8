import { seededRandom } from '@kelva/ui'

/** Share of the stars that twinkle. */
const TWINKLING = 0.66

export interface Star {
  /** Percent of the layer's width and height. */
  x: number
  y: number
  /** Pixels. */
  size: number
  opacity: number
  /** Period in seconds; 0 for a steady star. */
  twinkle: number
  /** How many seconds before the opening of the page the twinkling seems to have begun. */
  delay: number
}

const rounded = (value: number) => Math.round(value * 100) / 100

/** A sky that is the same on every load. `maxY` keeps the stars above the landscape. */
export function makeStarField(seed: number, count: number, maxY: number, [min, max]: [number, number]): Star[] {
  const random = seededRandom(seed)
  return Array.from({ length: count }, () => ({
    x: rounded(random() * 100),
    y: rounded(random() * maxY),
    size: rounded(min + random() * (max - min)),
    opacity: rounded(0.35 + random() * 0.6),
    twinkle: random() < TWINKLING ? rounded(2.8 + random() * 4.5) : 0,
    delay: rounded(random() * 7),
  }))
}
