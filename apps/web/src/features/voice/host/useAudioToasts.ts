import { useToast } from '@kelva/ui'
import { useEffect } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { voiceControllerIfLoaded } from '../runtime'

const SHOWN_MS = 30_000
/** Speakers need this time to start. */
const START_MS = 1500

/** Offers to restore the sound while the browser or another application blocks it. */
export function useAudioToasts(): void {
  const { t } = useI18nNamespace('voice')
  const { toast, dismiss } = useToast()
  const isBlocked = useVoiceSessionStore(({ status, audioBlocked }) => status === 'connected' && audioBlocked)
  const isInterrupted = useVoiceSessionStore(
    ({ status, audioInterrupted }) => status === 'connected' && audioInterrupted,
  )

  useEffect(() => {
    if (!isBlocked) return
    const id = 'voice-audio-blocked'
    const action = { label: t('notice.audioUnblock'), onClick: resumeAudio }
    const show = () =>
      toast({ id, tone: 'info', icon: 'speaker', title: t('notice.audioBlocked'), duration: SHOWN_MS, action })
    const timer = setTimeout(show, START_MS)
    return () => {
      clearTimeout(timer)
      dismiss(id)
    }
  }, [isBlocked, t, toast, dismiss])

  useEffect(() => {
    if (!isInterrupted) return
    const key = toast({
      id: 'voice-audio-interrupted',
      tone: 'warning',
      icon: 'speaker-off',
      title: t('notice.audioInterrupted'),
      sub: t('notice.audioInterruptedBody'),
      duration: SHOWN_MS,
      action: { label: t('notice.audioResume'), onClick: resumeAudio },
    })
    return () => dismiss(key)
  }, [isInterrupted, t, toast, dismiss])
}

const resumeAudio = () => void voiceControllerIfLoaded()?.resumeAudio()
