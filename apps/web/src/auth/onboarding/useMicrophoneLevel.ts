import { useCallback, useEffect, useRef, useState } from 'react'

const SAMPLES = 512
const SILENCE = 128
/** Speech fills only a quarter of the range. */
const GAIN = 4

/** Loudness from 0 to 1 of samples that rest at the middle of a byte. */
export function loudnessOf(samples: Uint8Array): number {
  const squares = samples.reduce((sum, sample) => sum + ((sample - SILENCE) / SILENCE) ** 2, 0)
  return Math.min(1, GAIN * Math.sqrt(squares / samples.length))
}

const stopTracks = (stream: MediaStream) => {
  for (const track of stream.getTracks()) track.stop()
}

/** Reports the loudness with every frame. Returns what turns the microphone off. */
function measure(stream: MediaStream, onLevel: (level: number) => void): () => void {
  const context = new AudioContext()
  const analyser = context.createAnalyser()
  analyser.fftSize = SAMPLES
  context.createMediaStreamSource(stream).connect(analyser)
  const samples = new Uint8Array(SAMPLES)
  let frame = 0
  const read = () => {
    analyser.getByteTimeDomainData(samples)
    onLevel(loudnessOf(samples))
    frame = requestAnimationFrame(read)
  }
  read()
  return () => {
    cancelAnimationFrame(frame)
    stopTracks(stream)
    void context.close()
  }
}

export function useMicrophoneLevel() {
  const [phase, setPhase] = useState<'unsupported' | 'idle' | 'live' | 'denied'>(() =>
    typeof navigator.mediaDevices?.getUserMedia === 'function' ? 'idle' : 'unsupported',
  )
  const [level, setLevel] = useState(0)
  /** Raised by every start and stop: a microphone granted for an earlier one is turned off at once. */
  const turn = useRef(0)
  const end = useRef<(() => void) | null>(null)

  const stop = useCallback(() => {
    turn.current += 1
    end.current?.()
    end.current = null
  }, [])
  useEffect(() => stop, [stop])

  async function start() {
    stop()
    const ownTurn = turn.current
    let stream: MediaStream | undefined
    try {
      stream = await navigator.mediaDevices.getUserMedia({ audio: { echoCancellation: true, noiseSuppression: true } })
      if (ownTurn !== turn.current) return stopTracks(stream)
      end.current = measure(stream, setLevel)
      setPhase('live')
    } catch {
      if (stream) stopTracks(stream)
      if (ownTurn === turn.current) setPhase('denied')
    }
  }

  return { phase, level, start, stop }
}
