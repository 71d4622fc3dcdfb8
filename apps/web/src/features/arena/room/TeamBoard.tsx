import type { ArenaSession } from '@kelva/contract/arena'
import type { DmChannel } from '@kelva/contract/records'
import { Icon, IconButton } from '@kelva/ui'
import { useEffect, useMemo } from 'react'
import { lookAtChannel } from '../../../core/notifications/attention'
import { ChatView } from '../../chat'
import { useArenaText } from '../arenaText'
import { MatchActions, type MatchActionsProps } from './MatchActions'
import { PartyCode } from './PartyCode'

interface TeamBoardProps extends MatchActionsProps {
  /** The team's conversation. */
  channel: DmChannel
  /** Absent where the board is a part of the page. */
  onClose?: () => void
}

/** Everything that a team shares besides its voice. */
export function TeamBoard({ session, channel, onClose, ...actions }: TeamBoardProps) {
  const { t } = useArenaText()
  return (
    <aside className="qv-panel qv-panel--content arena-board" aria-label={t('session.board')}>
      <header className="qv-topbar arena-board-head">
        <Icon name="list" size={18} />
        <h2 className="qv-truncate">{t('session.board')}</h2>
        {onClose && <IconButton icon="close" label={t('session.closeBoard')} onClick={onClose} />}
      </header>
      <div className="arena-board-body">
        <PartyCode session={session} />
        {/* Keeps the place of the chat while its code loads. */}
        <div className="arena-board-chat">
          <TeamChat session={session} channel={channel} />
        </div>
        <MatchActions session={session} {...actions} />
      </div>
    </aside>
  )
}

function TeamChat({ session: { name, status }, channel }: { session: ArenaSession; channel: DmChannel }) {
  const { t } = useArenaText()
  const { id, type, recipients } = channel
  // Messages in view need no sound.
  useEffect(() => lookAtChannel(id), [id])
  const shown = useMemo(() => ({ id, type, name, topic: '', rateLimitPerUser: 0 }), [id, type, name])
  return (
    <ChatView
      key={id}
      channel={shown}
      recipients={recipients}
      variant="panel"
      label={t('session.chat')}
      header={<h3 className="arena-board-title">{t('session.chat')}</h3>}
      welcome={<p className="arena-board-welcome qv-t-sm qv-c-3">{t('session.chatWelcome')}</p>}
      composerPlaceholder={t('session.chatPlaceholder')}
      composerLock={status === 'CLOSED' ? t('session.closed') : null}
    />
  )
}
