/** The hum and the pictures that are sent without a microphone or camera. */
import { readFileSync } from 'node:fs'

const PACKET_SIZE = 1100

/** A sample's frames, each behind its length in two bytes; the first frame of a film is a key frame. */
export function readFrames(name: string): Buffer[] {
  const bytes = readFileSync(new URL(`./samples/${name}`, import.meta.url))
  const frames: Buffer[] = []
  for (let at = 0; at < bytes.length; ) {
    const end = at + 2 + bytes.readUInt16BE(at)
    frames.push(bytes.subarray(at + 2, end))
    at = end
  }
  return frames
}

/** A VP8 picture in packets, each behind a byte that says whether the picture begins there. */
export function intoPictureParts(frame: Buffer): Buffer[] {
  const parts: Buffer[] = []
  for (let at = 0; at < frame.length; at += PACKET_SIZE) {
    parts.push(Buffer.concat([Buffer.from([at === 0 ? 0x10 : 0]), frame.subarray(at, at + PACKET_SIZE)]))
  }
  return parts
}
