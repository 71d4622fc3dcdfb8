/** What an open salon does besides showing its screen. */

import type { Salon } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useCallback, useEffect, useRef } from 'react'
import { useAfterReady } from '../../../core/gateway/useReady'
import { genitiveSuffix } from '../../../core/texts/caseEndings'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { hearCallsHere } from '../../../core/voice/callTarget'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { useAction } from '../../../shell/parts/useAction'
import { cinemaApi } from '../api'
import { useLocalFileStore } from '../files/localFileStore'
import { reportReadiness } from '../reportReadiness'
import { type SalonListeners, sendCinemaCommand, subscribeSalon } from '../salonFrames'
import { useSalonStore } from '../salonStore'
import { usePlaybackStatus } from '../usePlaybackStatus'
import { ASKING_TOAST_MS, showSalonNotice } from './salonNotices'

const SWITCHED_TOAST_MS = 10_000
const PAUSE_REQUESTS_TOAST = 'cinema-pause-requests'
const REFUSAL_TOAST = 'cinema-refusal'

/** Codes of commands that were refused, or that had another result. */
const REFUSALS = new Set([
  'no_remote',
  'not_member',
  'not_allowed',
  'rate_limited',
  'disabled',
  'not_found',
  'pause_requested',
  'unanswered',
])

export function useRoomDuties(salon: Salon, onView: SalonListeners['onView']): void {
  useSubscription(salon.id, onView)
  useTimeNotes(salon.id)
  useOwnFiles(salon)
  useScreenReadiness(salon)
  usePauseRequests(salon.id)
  useRefusals()
  // A friend who turns on the microphone beside the film calls the others, who stay with it.
  useEffect(() => hearCallsHere(salon.channelId), [salon.channelId])
}

function useSubscription(salonId: Snowflake, onView: SalonListeners['onView']) {
  const { t } = useI18nNamespace('cinema')
  const { toast } = useToast()
  const { run } = useAction(t('break.failed'))
  const latest = useRef({ t, toast, run })
  useEffect(() => {
    latest.current = { t, toast, run }
  })
  useEffect(
    () => subscribeSalon(salonId, { onNotice: (notice) => showSalonNotice(notice, latest.current), onView }),
    [salonId, onView],
  )
}

/** The notes written so far. Events report new ones, except between two gateway sessions. */
function useTimeNotes(salonId: Snowflake) {
  const load = useCallback(async () => {
    const { notes: before } = useSalonStore.getState()
    const answer = await cinemaApi.notes(salonId).catch(() => null)
    const { salon, notes, setNotes } = useSalonStore.getState()
    if (!answer || salon?.id !== salonId) return
    // Somebody has written or deleted a note meanwhile, so the answer may be old.
    if (notes !== before) return load()
    setNotes(answer.notes)
  }, [salonId])
  useEffect(() => void load(), [load])
  useAfterReady(() => void load())
}

/** The viewer's copy is kept for the salon that it was picked for, until somebody shares a screen instead. */
function useOwnFiles({ id, sourceType, owner }: Salon) {
  const { t } = useI18nNamespace('cinema')
  const { toast } = useToast()
  useEffect(() => useLocalFileStore.getState().reset(id), [id])

  const shown = useRef(sourceType)
  useEffect(() => {
    const before = shown.current
    shown.current = sourceType
    if (sourceType !== 'screen' || before === 'screen') return
    useLocalFileStore.getState().reset()
    if (useSalonStore.getState().me.owner) return
    const name = owner.displayName
    toast({
      id: 'cinema-switched',
      tone: 'info',
      icon: 'screen-share',
      duration: SWITCHED_TOAST_MS,
      title: t('same.switchedOther', { name }),
      sub: t('same.switchedOtherSub', { name, sfx: genitiveSuffix(name) }),
    })
  }, [sourceType, owner, t, toast])
}

/** A shared screen is watched in the voice room, so everybody there is ready. */
function useScreenReadiness({ id, sourceType, channelId }: Salon) {
  const isScreen = sourceType === 'screen'
  const isInVoice = useVoiceSessionStore((session) => session.status === 'connected' && session.channelId === channelId)
  useEffect(() => {
    if (isScreen) reportReadiness(id, { readyState: isInVoice ? 'ready' : 'waiting' })
  }, [id, isScreen, isInVoice])
}

/** Shows people with the remote that the audience would like a pause. */
function usePauseRequests(salonId: Snowflake) {
  const { t } = useI18nNamespace('cinema')
  const { toast, dismiss } = useToast()
  const count = useSalonStore((state) => state.pauseRequests)
  const hasRemote = useSalonStore((state) => state.me.remote)
  const status = usePlaybackStatus()
  const canPause = hasRemote && (status === 'playing' || status === 'countdown')
  useEffect(() => {
    if (count === 0 || !canPause) return
    toast({
      id: PAUSE_REQUESTS_TOAST,
      tone: 'warning',
      icon: 'pause',
      duration: ASKING_TOAST_MS,
      title: t('showing.pauseRequests', { count }),
      action: { label: t('showing.pauseNow'), onClick: () => sendCinemaCommand(salonId, 'pause') },
    })
    // The request is void once the film is paused, or the room is left.
    return () => dismiss(PAUSE_REQUESTS_TOAST)
  }, [count, canPause, salonId, t, toast, dismiss])
}

function useRefusals() {
  const { t } = useI18nNamespace('cinema')
  const { toast, dismiss } = useToast()
  const refusal = useSalonStore((state) => state.refusal)
  useEffect(() => {
    if (!refusal) return
    const { code } = refusal
    const tone = code === 'pause_requested' ? 'success' : code === 'rate_limited' ? 'warning' : 'error'
    toast({ id: REFUSAL_TOAST, tone, title: t(`errors.${REFUSALS.has(code) ? code : 'not_allowed'}`) })
  }, [refusal, t, toast])
  // Errors stay until they are closed; this one is outdated after the next command that the film follows.
  const seq = useSalonStore(({ playback }) => playback?.seq)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each state of the film ends the notices before it
  useEffect(() => () => dismiss(REFUSAL_TOAST), [seq, dismiss])
}
