/*
 * Plays a generated tone in the voice message player. The source is null on the first render,
 * since the tone is made in an effect.
 */
import { VoiceMessage } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { makeSampleTone } from './sampleTone'

const SECONDS = 24

export function VoiceMessageStory() {
  const [src, setSrc] = useState<string | null>(null)
  useEffect(() => {
    // Some test browsers have neither files nor addresses for them.
    if (typeof Blob === 'undefined' || !URL.createObjectURL) return
    const address = makeSampleTone(SECONDS)
    setSrc(address)
    // An object URL keeps its file in memory until it is revoked, here 192,000 samples for 24
    // seconds.
    return () => URL.revokeObjectURL(address)
  }, [])
  return (
    <div className="qv-stage">
      <VoiceMessage src={src} duration={SECONDS} played={0.4} />
    </div>
  )
}
