import type { VoicePrefs } from '@kelva/contract/userSettings'
import { useEffect, useRef, useState } from 'react'

const RECORDED_SECONDS = 5

/** The state of the recording: the seconds left, or that it is being played. */
export type EchoPhase = number | 'playing' | null

export const canRecord = () => typeof MediaRecorder !== 'undefined'

/** Records a few seconds of the microphone and plays them back. Closing the microphone ends both. */
export function useEcho(stream: MediaStream | undefined, { outputDeviceId, outputVolume }: VoicePrefs) {
  const [phase, setPhase] = useState<EchoPhase>(null)
  const end = useRef<(() => void) | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: ends with its stream
  useEffect(() => () => end.current?.(), [stream])

  /** Stores the clean-up of the present phase. The returned function runs it once, however often it is called. */
  function endsWith(cleanUp: () => void): () => void {
    const finish = () => {
      if (end.current !== finish) return
      end.current = null
      cleanUp()
      setPhase(null)
    }
    end.current = finish
    return finish
  }

  async function play(recording: Blob) {
    const address = URL.createObjectURL(recording)
    const audio = new Audio(address)
    const finish = endsWith(() => {
      audio.pause()
      URL.revokeObjectURL(address)
    })
    audio.volume = Math.min(1, outputVolume / 100)
    audio.onended = finish
    setPhase('playing')
    try {
      // If the chosen speaker is missing, the sound is played on another one.
      if (outputDeviceId && 'setSinkId' in audio) await audio.setSinkId(outputDeviceId).catch(() => {})
      if (end.current === finish) await audio.play()
    } catch {
      finish()
    }
  }

  function start() {
    if (!stream || phase !== null) return
    const recorder = new MediaRecorder(stream)
    const parts: Blob[] = []
    recorder.ondataavailable = ({ data }) => parts.push(data)
    recorder.onstop = () => void play(new Blob(parts, { type: recorder.mimeType || 'audio/webm' }))
    let left = RECORDED_SECONDS
    const timer = setInterval(() => {
      left -= 1
      if (left > 0) return setPhase(left)
      clearInterval(timer)
      recorder.stop()
    }, 1000)
    endsWith(() => {
      clearInterval(timer)
      recorder.onstop = null
      if (recorder.state !== 'inactive') recorder.stop()
    })
    setPhase(left)
    recorder.start()
  }
  return { phase, start }
}
