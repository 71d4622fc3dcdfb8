/** Whether a VP8 packet begins a key frame. */
export function startsWholePicture(payload: Buffer): boolean {
  const first = payload[0] ?? 0
  const isStart = (first & 0x10) !== 0 && (first & 0x07) === 0
  if (!isStart) return false
  let offset = 1
  if (first & 0x80) {
    const more = payload[1] ?? 0
    offset = 2
    if (more & 0x80) offset += (payload[offset] ?? 0) & 0x80 ? 2 : 1
    if (more & 0x40) offset += 1
    if (more & 0x30) offset += 1
  }
  return offset < payload.length && ((payload[offset] ?? 1) & 0x01) === 0
}
