import type { Snowflake } from '@kelva/contract/records'
import { joinClassNames } from '@kelva/ui'
import { type CSSProperties, useEffect, useState } from 'react'
import { selectMedia, useVoiceSessionStore } from '../../core/voice/session'
import { voiceControllerIfLoaded } from './runtime'
import './trackVideo.css'

interface TrackVideoProps {
  userId: Snowflake
  source: 'camera' | 'screen'
  /** A camera fills its box and a screen is shown whole, unless told otherwise. */
  fit?: CSSProperties['objectFit']
  mirror?: boolean
  className?: string
  style?: CSSProperties
  /** Called with the element, and with null when it is removed. Pass a function that stays the same. */
  videoRef?: (element: HTMLVideoElement | null) => void
}

/** The live picture of a participant's camera or screen, which appears with its first frame. The voice engine plays the sound. */
export function TrackVideo({
  userId,
  source,
  fit = source === 'camera' ? 'cover' : 'contain',
  mirror = false,
  className,
  style,
  videoRef,
}: TrackVideoProps) {
  const [element, setElement] = useState<HTMLVideoElement | null>(null)
  // Until the first frame arrives, a black box would only flash.
  const [hasPicture, setHasPicture] = useState(false)
  const isConnected = useVoiceSessionStore((session) => session.status === 'connected')
  const isOn = useVoiceSessionStore((session) => selectMedia(userId)(session)[source])
  // The track itself, since one that was replaced while the source stayed on must be attached again.
  const track = useVoiceSessionStore((session) => {
    const { cameraTrack, screenTrack } = selectMedia(userId)(session)
    return source === 'camera' ? cameraTrack : screenTrack
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: the controller finds the track by itself
  useEffect(() => {
    if (!element || !isOn || !isConnected) return
    const detach = voiceControllerIfLoaded()?.attachVideo(userId, source, element)
    return () => {
      detach?.()
      setHasPicture(false)
    }
  }, [element, userId, source, isOn, track, isConnected])

  useEffect(() => {
    if (!element || !videoRef) return
    videoRef(element)
    return () => videoRef(null)
  }, [element, videoRef])
  useEffect(() => () => leavePictureInPicture(element), [element])

  return (
    // biome-ignore lint/a11y/noAriaHiddenOnFocusable: without controls it takes no focus
    <video
      ref={setElement}
      className={joinClassNames('voice-track', mirror && 'is-mirrored', hasPicture && 'has-picture', className)}
      style={{ objectFit: fit, ...style }}
      onLoadedData={() => setHasPicture(true)}
      autoPlay
      playsInline
      muted
      aria-hidden="true"
    />
  )
}

/** A picture-in-picture window would show a still picture from then on. */
function leavePictureInPicture(element: HTMLVideoElement | null): void {
  if (element && document.pictureInPictureElement === element) void document.exitPictureInPicture().catch(() => {})
}
