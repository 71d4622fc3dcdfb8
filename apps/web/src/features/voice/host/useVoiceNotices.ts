import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useEffect, useRef } from 'react'
import { useNavigate } from 'react-router'
import { useSessionStore } from '../../../core/account/session'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { subscribeVoiceNotices } from '../../../core/voice/notices'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { noticeToast } from './noticeToast'

/** Errors stay until they are closed; these are outdated as soon as the user is connected. */
const OVER_ONCE_CONNECTED = ['voice-unreachable', 'voice-join', 'voice-connect']

/** The last notice about a room, and the user's connection at that time. The component may unmount meanwhile. */
let told: { room: Snowflake | null; connectionId: string | null } = { room: null, connectionId: null }

/** Shows what the voice engine reports. */
export function useVoiceNotices(): void {
  const { t } = useI18nNamespace('voice')
  const { toast, dismiss } = useToast()
  const navigate = useNavigate()
  const errorText = useApiErrorText()
  const context = { t, errorText, openVoiceSettings: () => void navigate('/settings/voice') }
  const latest = useRef(context)
  useEffect(() => {
    latest.current = context
  })
  useEffect(() => {
    const stop = subscribeVoiceNotices((notice) => {
      const options = noticeToast(notice, latest.current)
      if (!options) return
      if (options.id && OVER_ONCE_CONNECTED.includes(options.id)) {
        told = { room: notice.channelId ?? null, connectionId: useVoiceSessionStore.getState().connectionId }
      }
      toast(options)
    })
    return () => {
      stop()
      // The call ended with the session, which the sign-in page makes clear.
      if (useSessionStore.getState().status === 'anonymous') dismiss('voice-disconnected')
    }
  }, [toast, dismiss])

  const connectionId = useVoiceSessionStore((session) => (session.status === 'connected' ? session.connectionId : null))
  useEffect(() => {
    if (!connectionId) return
    // A user who was refused by another room is back in the old one at once, and must still see the notice.
    const isBack = connectionId === told.connectionId && useVoiceSessionStore.getState().channelId !== told.room
    if (!isBack) for (const id of OVER_ONCE_CONNECTED) dismiss(id)
  }, [connectionId, dismiss])
}
