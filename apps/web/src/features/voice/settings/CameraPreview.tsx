import { Button, Icon } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { mediaErrorKind, refreshDeviceLists } from '../../../core/voice/devices'
import { stopTracks } from './microphone'

const SIZE = { width: { ideal: 1280 }, height: { ideal: 720 } }

/** Shows the user their own camera's picture, and nobody else. */
export function CameraPreview({ deviceId }: { deviceId: string | null }) {
  const { t } = useTranslation('voice')
  // Counts how often it was turned on, so that a failed camera can be tried again; 0 while it is off.
  const [attempt, setAttempt] = useState(0)
  const { stream, error } = useCamera(attempt, deviceId)
  const isOn = attempt > 0 && !error
  const notice = error
    ? error === 'denied'
      ? 'notice.cameraDenied'
      : 'notice.cameraUnavailable'
    : 'settings.cameraOff'
  return (
    <>
      <div className="vs-camera">
        {stream ? (
          <video
            ref={(video) => {
              if (video && video.srcObject !== stream) video.srcObject = stream
            }}
            autoPlay
            muted
            playsInline
            aria-label={t('settings.cameraPreview')}
          />
        ) : (
          <p className="qv-t-sm qv-c-3" role="status">
            <Icon name="camera-off" size={24} />
            {t(notice)}
          </p>
        )}
      </div>
      <div className="vs-actions">
        <Button
          icon="camera"
          variant={isOn ? 'secondary' : 'primary'}
          onClick={() => setAttempt(isOn ? 0 : attempt + 1)}
        >
          {t(isOn ? 'settings.cameraStop' : 'settings.cameraTest')}
        </Button>
      </div>
    </>
  )
}

interface CameraState {
  stream: MediaStream | null
  error: ReturnType<typeof mediaErrorKind> | null
}

const CLOSED: CameraState = { stream: null, error: null }

function useCamera(attempt: number, deviceId: string | null): CameraState {
  const [state, setState] = useState(CLOSED)
  useEffect(() => {
    if (attempt === 0) return
    let isWanted = true
    let stream: MediaStream | null = null
    const fail = (error: unknown) => {
      if (isWanted) setState({ stream: null, error: mediaErrorKind(error) })
    }
    const show = (opened: MediaStream) => {
      // The user may have turned it off before answering the browser's question.
      if (!isWanted) return stopTracks(opened)
      stream = opened
      for (const track of opened.getTracks()) track.onended = () => fail(null)
      refreshDeviceLists()
      setState({ stream, error: null })
    }
    const video = { ...SIZE, ...(deviceId && { deviceId: { ideal: deviceId } }) }
    // Without a secure connection `mediaDevices` is missing.
    Promise.resolve()
      .then(() => navigator.mediaDevices.getUserMedia({ video }))
      .then(show)
      .catch(fail)
    return () => {
      isWanted = false
      if (stream) stopTracks(stream)
      setState(CLOSED)
    }
  }, [attempt, deviceId])
  return state
}
