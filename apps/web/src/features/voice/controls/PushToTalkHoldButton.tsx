import { Icon, joinClassNames, useCoarsePointer } from '@kelva/ui'
import { type KeyboardEvent, type PointerEvent, useCallback, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { effectiveVoiceMode, useVoicePrefs } from '../../../core/voice/prefs'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { holdPushToTalk } from '../runtime'
import './controls.css'

/** Whether push-to-talk needs a button, because the device has no keys for it. */
export function useTouchPushToTalk(): boolean {
  const isTouch = useCoarsePointer()
  const prefs = useVoicePrefs()
  const canSpeak = useVoiceSessionStore(({ grants }) => grants?.canSpeak ?? true)
  const isActivityAllowed = useVoiceSessionStore(({ grants }) => grants?.voiceActivity ?? true)
  return isTouch && canSpeak && effectiveVoiceMode(prefs, isActivityAllowed) === 'push-to-talk'
}

const isHoldKey = ({ key }: KeyboardEvent) => key === ' ' || key === 'Enter'

/** Opens the microphone while it is held. It is released when the finger, the focus or the button itself goes away. */
export function PushToTalkHoldButton() {
  const { t } = useTranslation('voice')
  const [isHeld, setIsHeld] = useState(false)
  const sent = useRef(false)

  const hold = useCallback((next: boolean) => {
    if (sent.current === next) return
    sent.current = next
    setIsHeld(next)
    holdPushToTalk(next)
  }, [])
  const letGo = () => hold(false)

  useEffect(() => {
    // When a phone goes to sleep or shows another app, no event reports the end of the touch.
    const onHidden = () => document.hidden && hold(false)
    document.addEventListener('visibilitychange', onHidden)
    return () => {
      document.removeEventListener('visibilitychange', onHidden)
      hold(false)
    }
  }, [hold])

  return (
    <button
      type="button"
      className={joinClassNames('voice-ptt', isHeld && 'is-held')}
      aria-label={t('ptt.label')}
      aria-pressed={isHeld}
      onPointerDown={(event: PointerEvent) => {
        if (event.button !== 0) return
        event.currentTarget.setPointerCapture(event.pointerId)
        hold(true)
      }}
      onPointerUp={letGo}
      onPointerCancel={letGo}
      onLostPointerCapture={letGo}
      onBlur={letGo}
      onKeyDown={(event) => {
        if (!isHoldKey(event)) return
        event.preventDefault()
        if (!event.repeat) hold(true)
      }}
      onKeyUp={(event) => isHoldKey(event) && letGo()}
      onContextMenu={(event) => event.preventDefault()}
    >
      <Icon name="mic" size={18} />
      {t(isHeld ? 'ptt.talking' : 'ptt.hold')}
    </button>
  )
}
