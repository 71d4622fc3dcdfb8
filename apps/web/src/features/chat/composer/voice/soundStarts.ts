const SEGMENT = 0x18538067
const CLUSTER = 0x1f43b675
const SIMPLE_BLOCK = 0xa3
/** Within a block: after the track's number and the time. */
const FLAGS_AT = 3
const IS_START = 0x80

/** The first byte of a number tells how many bytes it takes. */
const lengthAt = (bytes: Uint8Array, at: number) => Math.clz32(bytes[at]!) - 23

function numberAt(bytes: Uint8Array, at: number, first: number): number {
  let value = first
  for (let next = at + 1; next < at + lengthAt(bytes, at); next += 1) value = value * 256 + bytes[next]!
  return value
}

/**
 * Marks every piece of a WebM recording as one from which playback can begin. Firefox marks none, and Chromium then
 * stops with an error as soon as somebody seeks in it or plays it again.
 */
export function markSoundStarts(bytes: Uint8Array): void {
  let at = 0
  while (at < bytes.length) {
    const kind = numberAt(bytes, at, bytes[at]!)
    at += lengthAt(bytes, at)
    const size = numberAt(bytes, at, bytes[at]! & (0xff >> lengthAt(bytes, at)))
    at += lengthAt(bytes, at)
    // The pieces are inside these two, whose own length is not known while recording.
    if (kind === SEGMENT || kind === CLUSTER) continue
    if (kind === SIMPLE_BLOCK) bytes[at + FLAGS_AT]! |= IS_START
    at += size
  }
}
