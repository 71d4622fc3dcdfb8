import type { PrivateCall, Snowflake } from '@kelva/contract/records'
import { Badge, Button, IconButton, joinClassNames } from '@kelva/ui'
import { type ReactNode, useCallback, useEffect, useMemo, useState } from 'react'
import { acceptCall, declineCall } from '../../../core/people/calls'
import { useGatewayStore } from '../../../core/realtime/store'
import { useNowWhile } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useVoiceParticipants, useVoicePeople } from '../../../core/voice/people'
import { useVoicePrefs } from '../../../core/voice/prefs'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { useAction } from '../../../shell/parts/useAction'
import { useFullView, useUnfocusEscape } from '../room/fullscreen'
import { startCall } from '../runtime'
import { CallPeople } from './CallPeople'
import { CallRoom } from './CallRoom'
import { formatCallElapsed } from './callElapsed'
import { useIsInCall } from './useIsInCall'
import './calls.css'

/** The call of a conversation, above its messages: its people and, after joining, the room itself. */
export function CallPanel({ channelId }: { channelId: Snowflake }) {
  const { t } = useI18nNamespace('voice')
  const call = useGatewayStore((state) => state.calls[channelId])
  const meId = useGatewayStore((state) => state.me?.id ?? null)
  const isIn = useIsInCall(channelId)
  const participants = useVoiceParticipants(channelId)
  const ringing = useMemo(
    () => (call?.ringing ?? []).filter((id) => !participants.some(({ userId }) => userId === id)),
    [call, participants],
  )
  const people = useVoicePeople(null, [...participants.map(({ userId }) => userId), ...ringing])
  const fullView = useFullView()
  const [focusKey, setFocusKey] = useTileFocus(isIn, fullView.active)
  const { exit } = fullView
  useEffect(() => {
    if (!isIn) exit()
  }, [isIn, exit])

  return (
    <section
      className={joinClassNames(
        'vc-panel',
        isIn && 'is-in',
        isIn && participants.some(({ selfStream }) => selfStream) && 'has-stream',
        focusKey !== null && 'is-focus',
        fullView.active && 'is-fullview',
      )}
      aria-label={t('call.panelLabel')}
    >
      <CallHead call={call} isIn={isIn}>
        {isIn ? (
          <>
            {focusKey !== null && (
              <Button size="sm" variant="ghost" icon="grid" onClick={() => setFocusKey(null)}>
                {t('layout.grid')}
              </Button>
            )}
            <IconButton
              icon={fullView.active ? 'minimize' : 'fullscreen'}
              label={t(fullView.active ? 'fullview.exit' : 'fullview.enter')}
              active={fullView.active}
              onClick={fullView.toggle}
            />
          </>
        ) : (
          <Entrance channelId={channelId} isRung={meId !== null && ringing.includes(meId)} />
        )}
      </CallHead>
      {isIn ? (
        <CallRoom
          participants={participants}
          ringing={ringing}
          people={people}
          meId={meId}
          focusKey={focusKey}
          onFocusKey={setFocusKey}
        />
      ) : (
        <CallPeople participants={participants} ringing={ringing} people={people} />
      )}
    </section>
  )
}

/** The enlarged tile. Escape closes it, unless it closes something else, and so does leaving the call. */
function useTileFocus(isIn: boolean, isFullView: boolean) {
  const [wished, setFocusKey] = useState<string | null>(null)
  if (!isIn && wished !== null) setFocusKey(null)
  useUnfocusEscape(
    wished !== null && !isFullView,
    useCallback(() => setFocusKey(null), []),
  )
  return [wished, setFocusKey] as const
}

interface CallHeadProps {
  call: PrivateCall | undefined
  isIn: boolean
  children: ReactNode
}

function CallHead({ call, isIn, children }: CallHeadProps) {
  const { t } = useI18nNamespace('voice')
  const now = useNowWhile(Boolean(call?.answeredAt), 1000)
  return (
    <header className="vc-head">
      <strong>{t(isIn ? 'call.inCall' : 'call.active')}</strong>
      <span className="vc-time qv-c-2">
        {call?.answeredAt ? formatCallElapsed(now - Date.parse(call.answeredAt)) : t('call.ringingShort')}
      </span>
      {useIsShownEncrypted(call, isIn) && (
        <Badge tone="success" icon="check">
          {t('room.e2ee')}
        </Badge>
      )}
      <div className="vc-head-actions">{children}</div>
    </header>
  )
}

/** Before the user joins, the call's setting counts; after that only the state of their connection. */
function useIsShownEncrypted(call: PrivateCall | undefined, isIn: boolean): boolean {
  const { e2eeIndicator } = useVoicePrefs()
  const isConnectionEncrypted = useVoiceSessionStore(({ status, e2ee }) => (status === 'joining' ? null : e2ee))
  const isEncrypted = isIn ? (isConnectionEncrypted ?? call?.e2ee) : call?.e2ee
  return e2eeIndicator && Boolean(isEncrypted)
}

function Entrance({ channelId, isRung }: { channelId: Snowflake; isRung: boolean }) {
  const { t } = useI18nNamespace('voice')
  const { isBusy: isEntering, run } = useAction()
  const enter = (way: (channelId: Snowflake) => Promise<unknown>) => run(() => way(channelId))
  if (!isRung) {
    return (
      <Button size="sm" variant="success" icon="phone" loading={isEntering} onClick={() => void enter(startCall)}>
        {t('call.join')}
      </Button>
    )
  }
  return (
    <>
      <Button
        size="sm"
        variant="danger"
        icon="leave-call"
        disabled={isEntering}
        onClick={() => void declineCall(channelId)}
      >
        {t('call.decline')}
      </Button>
      <Button size="sm" variant="success" icon="phone" loading={isEntering} onClick={() => void enter(acceptCall)}>
        {t('call.accept')}
      </Button>
    </>
  )
}
