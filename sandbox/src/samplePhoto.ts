/** A sunrise over a lake, drawn here: a picture with an address of its own, as people upload them. */
import { crc32, deflateSync } from 'node:zlib'

const WIDTH = 1200
const HEIGHT = 800
const HORIZON = 520
const SUN = { x: 760, y: 470, radius: 46 }

type Colour = readonly [number, number, number]

const mix = (from: Colour, to: Colour, part: number) =>
  from.map((value, channel) => value + (to[channel]! - value) * Math.min(1, Math.max(0, part))) as unknown as Colour

const ridge = (x: number, height: number, length: number) =>
  HORIZON - height * (0.6 + 0.3 * Math.sin(x / length) + 0.1 * Math.sin(x / (length / 7)))

function colourAt(x: number, y: number): Colour {
  const isWater = y > HORIZON
  const height = isWater ? 2 * HORIZON - y + 6 * Math.sin(y / 3) : y
  const distance = Math.hypot(x - SUN.x, height - SUN.y)
  const sky = mix([38, 44, 92], [246, 150, 96], height / HORIZON)
  let colour = distance < SUN.radius ? ([255, 236, 190] as const) : mix([255, 206, 140], sky, distance / 420)
  if (height > ridge(x, 130, 170)) colour = [92, 70, 108]
  if (height > ridge(x + 400, 70, 90)) colour = [48, 42, 78]
  return isWater ? mix(colour, [24, 30, 62], 0.35) : colour
}

function chunk(type: string, data: Uint8Array): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data])
  const frame = Buffer.alloc(8)
  frame.writeUInt32BE(data.length, 0)
  frame.writeUInt32BE(crc32(body), 4)
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)])
}

function draw(): Uint8Array {
  const stride = 3 * WIDTH
  const rows = Buffer.alloc(HEIGHT * (stride + 1))
  let above = new Uint8Array(stride)
  for (let y = 0; y < HEIGHT; y++) {
    const row = new Uint8Array(stride)
    const start = y * (stride + 1)
    // Each row is stored as its difference from the one above, which compresses well.
    rows[start] = 2
    for (let x = 0; x < WIDTH; x++) row.set(colourAt(x, y), 3 * x)
    for (let at = 0; at < stride; at++) rows[start + 1 + at] = row[at]! - above[at]!
    above = row
  }
  const head = Buffer.alloc(13)
  head.writeUInt32BE(WIDTH, 0)
  head.writeUInt32BE(HEIGHT, 4)
  // Eight bits for each of red, green and blue.
  head.set([8, 2], 8)
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
  return Buffer.concat([
    signature,
    chunk('IHDR', head),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

let drawn: Uint8Array | null = null

/** A PNG file. Every world of this process shares it. */
export function samplePhoto(): { bytes: Uint8Array; width: number; height: number } {
  drawn ??= draw()
  return { bytes: drawn, width: WIDTH, height: HEIGHT }
}
