import { Button, EmptyState, Skeleton, Topbar } from '@kelva/ui'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { NotificationBell } from '../../../shell/NotificationBell'
import { useArenaText } from '../arenaText'
import './room.css'

/** The room's frame around a placeholder for the team. */
export function EmptyRoom({ children }: { children: ReactNode }) {
  const { t } = useArenaText()
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('nav')}>
      <Topbar icon="voice-channel" title={t('nav')} actions={<NotificationBell />} />
      <div className="arena-room-empty">{children}</div>
    </main>
  )
}

export function RoomSkeleton({ blocks }: { blocks: 1 | 2 }) {
  const { t } = useArenaText()
  return (
    <main className="qv-panel qv-panel--content qv-main arena-room-wait" aria-busy="true" aria-label={t('loading')}>
      <Skeleton h={56} r="var(--radius-lg)" />
      {blocks === 2 && <Skeleton h={320} r="var(--radius-lg)" />}
    </main>
  )
}

/** The team is there, but its conversation does not come. */
export function LateRoom({ onRetry }: { onRetry: () => void }) {
  const { t } = useArenaText()
  return (
    <EmptyRoom>
      <EmptyState
        kind="server-error"
        title={t('session.roomLate')}
        description={t('session.roomLateBody')}
        action={
          <>
            <Button onClick={onRetry}>{t('retry')}</Button>
            <Link to="/arena" className="qv-btn qv-btn--secondary">
              {t('session.back')}
            </Link>
          </>
        }
      />
    </EmptyRoom>
  )
}

/** Shown when the team continues without the user. */
export function LeftRoom() {
  const { t } = useArenaText()
  return (
    <EmptyRoom>
      <EmptyState
        kind="not-found"
        title={t('session.gone')}
        description={t('session.goneBody')}
        action={
          <Link to="/arena" className="qv-btn qv-btn--secondary">
            {t('session.back')}
          </Link>
        }
      />
    </EmptyRoom>
  )
}
