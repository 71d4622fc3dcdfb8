const SAMPLE_RATE = 8000
const HEADER_BYTES = 44
/** The middle of an unsigned 8-bit sample. */
const SILENCE = 128

/** A recording of a humming tone. The caller owns the address and releases it. */
export function makeSampleTone(seconds: number): string {
  return URL.createObjectURL(new Blob([toneFile(seconds)], { type: 'audio/wav' }))
}

/** One channel of unsigned bytes after the header of a WAV file. */
function toneFile(seconds: number): ArrayBuffer {
  const count = SAMPLE_RATE * seconds
  const file = new ArrayBuffer(HEADER_BYTES + count)
  writeHeader(new DataView(file), count)
  const samples = new Uint8Array(file, HEADER_BYTES)
  for (let i = 0; i < count; i++) {
    const t = i / SAMPLE_RATE
    const envelope = Math.max(0, Math.sin(2.1 * t) * Math.sin(0.7 * t + 1)) * 0.5
    const signal = Math.sin(2 * Math.PI * 180 * t + 2 * Math.sin(2 * Math.PI * 3 * t)) * envelope
    samples[i] = Math.round(SILENCE + 100 * signal)
  }
  return file
}

function writeHeader(view: DataView, count: number) {
  let at = 0
  const word = (text: string) => {
    for (const letter of text) view.setUint8(at++, letter.charCodeAt(0))
  }
  const short = (value: number) => {
    view.setUint16(at, value, true)
    at += 2
  }
  const long = (value: number) => {
    view.setUint32(at, value, true)
    at += 4
  }
  word('RIFF')
  long(36 + count)
  word('WAVEfmt ')
  long(16) // bytes that describe the format
  short(1) // uncompressed
  short(1) // channel
  long(SAMPLE_RATE)
  long(SAMPLE_RATE) // bytes a second
  short(1) // byte for all channels of a sample
  short(8) // bits a sample
  word('data')
  long(count)
}
