import type { ArenaSession } from '@kelva/contract/arena'
import { Button, Menu, type MenuEntry } from '@kelva/ui'
import { openReport } from '../../../core/frame/shellStores'
import { useGatewayStore } from '../../../core/realtime/store'
import { useNow } from '../../../core/texts/format'
import { useArenaText } from '../arenaText'
import { isOpen, memberOf } from './members'

export interface MatchActionsProps {
  session: ArenaSession
  /** The user says that the match is over. */
  onEnd: () => void
  onRate: () => void
}

/** The end of a match, the ratings after it, and help with a teammate. */
export function MatchActions({ session, onEnd, onRate }: MatchActionsProps) {
  const { t } = useArenaText()
  const meId = useGatewayStore((state) => state.me?.id ?? null)
  const member = memberOf(session, meId)
  const others = session.members.filter(({ user }) => user.id !== meId)
  return (
    <div className="arena-board-acts">
      {member && !member.guest && (
        <Button size="lg" block onClick={isOpen(session) ? onEnd : onRate}>
          {t(isOpen(session) ? 'session.endRate' : 'rating.rate')}
        </Button>
      )}
      {others.length > 0 && (
        <Menu
          label={t('session.reportTitle')}
          items={[
            { head: t('session.reportTitle') },
            ...others.map(
              ({ user }): MenuEntry => ({
                id: user.id,
                icon: 'report',
                label: user.displayName,
                onSelect: () => openReport({ kind: 'user', user, communityId: null }),
              }),
            ),
          ]}
        >
          <Button variant="danger-ghost" icon="report" block>
            {t('session.report')}
          </Button>
        </Menu>
      )}
      <ClosingNote session={session} />
    </div>
  )
}

function ClosingNote({ session: { status, closesAt } }: { session: ArenaSession }) {
  const { t, inTime } = useArenaText()
  const now = useNow()
  const closing = status === 'ENDED' && closesAt ? t('session.closesIn', { time: inTime(closesAt, now) }) : null
  return (
    <p className="qv-t-caption qv-c-3">{closing ?? t(status === 'CLOSED' ? 'session.closed' : 'session.openNote')}</p>
  )
}
