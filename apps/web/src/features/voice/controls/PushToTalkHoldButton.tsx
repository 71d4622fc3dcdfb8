import { Icon, joinClassNames, useCoarsePointer } from '@kelva/ui'
import { type KeyboardEvent, type PointerEvent, useCallback, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { effectiveVoiceMode, useVoicePrefs } from '../../../core/voice/prefs'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { holdPushToTalk } from '../runtime'
import './controls.css'

/** Whether the user talks by push-to-talk on a device that has no keys for it. */
export function useTouchPushToTalk(): boolean {
  const isTouch = useCoarsePointer()
  const prefs = useVoicePrefs()
  const canSpeak = useVoiceSessionStore(({ grants }) => grants?.canSpeak ?? true)
  const isActivityAllowed = useVoiceSessionStore(({ grants }) => grants?.voiceActivity ?? true)
  return isTouch && canSpeak && effectiveVoiceMode(prefs, isActivityAllowed) === 'push-to-talk'
}

const isHoldKey = ({ key }: KeyboardEvent) => key === ' ' || key === 'Enter'

/** Opens the microphone for as long as it is held. Whatever takes the finger, the focus or the button away lets go. */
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
    // A phone that goes to sleep or shows another app tells nobody that the finger has left.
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
