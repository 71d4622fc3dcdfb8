import type { ArenaSession } from '@kelva/contract/arena'
import { Badge, type BadgeTone, Button, ConnectionQuality, IconButton, Topbar, useBreakpoint } from '@kelva/ui'
import { useEffect, useState } from 'react'
import type { Aside } from '../../../core/frame/layoutState'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectChannelUnread } from '../../../core/realtime/views'
import { useNowWhile } from '../../../core/texts/format'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { NotificationBell } from '../../../shell/NotificationBell'
import { useArenaText } from '../arenaText'
import { formatMatchDuration } from '../rules'
import { isOpen, memberOf } from './members'

const STATUS_TONES: Readonly<Record<ArenaSession['status'], BadgeTone>> = {
  FORMING: 'accent',
  ACTIVE: 'live',
  ENDED: 'accent',
  CLOSED: 'neutral',
}

interface TeamHeaderProps {
  session: ArenaSession
  /** Absent where the board is a part of the page. */
  board?: Pick<Aside, 'open' | 'setOpen'>
  onInvite: () => void
}

export function TeamHeader({ session, board, onInvite }: TeamHeaderProps) {
  const { t, mode } = useArenaText()
  const isPhone = useBreakpoint() === 'mobile'
  return (
    <>
      <Topbar
        icon="voice-channel"
        title={session.name}
        actions={
          <>
            <InviteButton session={session} isPhone={isPhone} onInvite={onInvite} />
            {board && <BoardButton session={session} {...board} />}
            <NotificationBell />
          </>
        }
      />
      {/* Beside the board the bar has only room for the name. */}
      <div className="arena-room-facts">
        <Badge tone={STATUS_TONES[session.status]}>{t(`session.status.${session.status}`)}</Badge>
        <span className="qv-t-sm qv-c-3">
          {t(session.source === 'QUEUE' ? 'session.metaQueue' : 'session.metaListing', {
            game: session.gameName,
            mode: mode(session.mode),
          })}
        </span>
        <MatchTime session={session} />
        <Quality channelId={session.channelId} />
      </div>
    </>
  )
}

/** The party code that the user saw last, for when they leave the room and come back. */
let lastSeenCode: string | null = null

/** Its mark says that there is a party code or a message that the user has not seen. */
function BoardButton({ session, open, setOpen }: Pick<TeamHeaderProps, 'session'> & Pick<Aside, 'open' | 'setOpen'>) {
  const { t } = useArenaText()
  const { channelId, partyCode } = session
  const [seenCode, setSeenCode] = useState(lastSeenCode)
  if (open && partyCode !== seenCode) setSeenCode(partyCode)
  useEffect(() => {
    lastSeenCode = seenCode
  }, [seenCode])
  const hasMessages = useGatewayStore((state) => selectChannelUnread(state, channelId).unread)
  const hasNews = !open && (hasMessages || (partyCode !== null && partyCode !== seenCode))
  return (
    <IconButton
      icon="panel-right"
      label={t(hasNews ? 'session.boardNews' : 'session.board')}
      dot={hasNews}
      active={open}
      aria-pressed={open}
      onClick={() => setOpen(!open)}
    />
  )
}

interface InviteButtonProps extends Pick<TeamHeaderProps, 'session' | 'onInvite'> {
  isPhone: boolean
}

function InviteButton({ session, isPhone, onInvite }: InviteButtonProps) {
  const { t } = useArenaText()
  const member = useGatewayStore((state) => memberOf(session, state.me?.id ?? null))
  if (!isOpen(session) || !member || member.guest || member.left) return null
  const isFull = session.guestsLeft === 0
  return isPhone ? (
    <IconButton icon="invite" label={t('session.addFriend')} disabled={isFull} onClick={onInvite} />
  ) : (
    <Button size="sm" variant="secondary" icon="invite" disabled={isFull} onClick={onInvite}>
      {t('session.addFriend')}
    </Button>
  )
}

/** Counts by itself, so that nothing else of the room is drawn every second. */
function MatchTime({ session }: { session: ArenaSession }) {
  const { t } = useArenaText()
  const { startedAt, endedAt } = session
  const now = useNowWhile(isOpen(session) && startedAt !== null, 1000)
  if (!startedAt) return null
  const time = formatMatchDuration((endedAt ? Date.parse(endedAt) : now) - Date.parse(startedAt))
  return (
    <Badge icon="clock">
      <span className="arena-room-time">{t('session.duration', { time })}</span>
    </Badge>
  )
}

function Quality({ channelId }: { channelId: string }) {
  const quality = useVoiceSessionStore((voice) => (voice.channelId === channelId ? voice.quality : null))
  return quality && <ConnectionQuality level={quality} />
}
