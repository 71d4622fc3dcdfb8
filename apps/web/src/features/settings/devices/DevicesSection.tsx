/*
 * Lists the sessions of the account, with the current one apart from the others, and signs the
 * others out singly or together. One query feeds the whole section. Each sign-out goes through
 * useAction with a request, a success text and rereadSessions, so the list is read from the server
 * again instead of being changed here.
 */
import { Badge, Button, EmptyState, Icon, type IconName, Skeleton } from '@kelva/ui'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import type { ClientPlatform } from '../../../core/host/config'
import { apiErrorText } from '../../../core/server/errorTexts'
import { formatRelativeTime, useNow } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { endOtherSessions, endSession, rereadSessions, type SignedInSession, useSessions } from './api'
import './devices.css'

/**
 * The Record type demands an icon for each ClientPlatform, so adding a platform there fails to
 * compile until it has one here.
 */
const ICONS: Record<ClientPlatform, IconName> = {
  web: 'globe',
  'desktop-win': 'monitor',
  'desktop-mac': 'monitor',
  'mobile-web': 'smartphone',
  ios: 'smartphone',
  android: 'smartphone',
}

/** The devices on which the account is signed in, with buttons to sign them out. */
export function DevicesSection() {
  const { t } = useTranslation('settings')
  // The sessions are tested before the error, so a list that is already loaded stays on screen
  // when reading it again fails. The skeleton shows only while there is neither.
  const { data: sessions, error, refetch } = useSessions()
  return (
    <>
      <p className="qv-t-body qv-c-2 devices-intro">{t('devices.intro')}</p>
      {sessions ? (
        <SessionLists sessions={sessions} />
      ) : error ? (
        <EmptyState
          kind="server-error"
          title={apiErrorText(error)}
          action={<Button onClick={() => refetch()}>{t('common:actions.retry')}</Button>}
        />
      ) : (
        <div className="devices-list" aria-busy="true">
          <Skeleton h={64} r={14} />
          <Skeleton h={64} r={14} />
        </div>
      )}
    </>
  )
}

function SessionLists({ sessions }: { sessions: readonly SignedInSession[] }) {
  const { t } = useTranslation('settings')
  // Split by the flag, not by position. When nothing is left here, a note takes the place of both
  // the list and the button for all.
  const others = sessions.filter(({ current }) => !current)
  const { isBusy, run } = useAction(apiErrorText)
  // The count is what endOtherSessions resolves to, the number reported by the server. It can
  // differ from the rows on screen when the list is out of date.
  const endOthers = () =>
    run(endOtherSessions, { done: (count) => t('devices.loggedOutOthers', { count }), after: rereadSessions })
  return (
    <>
      <ul className="devices-list">
        {sessions
          .filter(({ current }) => current)
          .map((session) => (
            <SessionRow key={session.id} session={session} />
          ))}
      </ul>
      {others.length > 0 ? (
        <>
          <ul className="devices-list">
            {others.map((session) => (
              <SessionRow key={session.id} session={session} />
            ))}
          </ul>
          <div className="devices-all">
            <Button variant="danger-ghost" loading={isBusy} onClick={endOthers}>
              {t('devices.logoutOthers')}
            </Button>
          </div>
        </>
      ) : (
        <p className="qv-t-sm qv-c-3">{t('devices.empty')}</p>
      )}
    </>
  )
}

function SessionRow({ session }: { session: SignedInSession }) {
  const { t } = useTranslation('settings')
  const language = useLanguage()
  const now = useNow()
  // Describes the button by the device name, since its text is the same in each row.
  const nameId = useId()
  // Each row has its own action, so only the button that was pressed shows the loading state.
  const { isBusy, run } = useAction(apiErrorText)
  // The location may be null or missing; the filter in the row then drops it together with its
  // separator, and the last activity stands alone.
  const { id, platform, deviceName, current, lastActiveAt, approxLocation } = session
  const lastActive = t('devices.lastActive', { when: formatRelativeTime(new Date(lastActiveAt), now, language) })
  // The list is read again also after a refusal: the device may be signed out already.
  const end = () => run(() => endSession(id), { done: t('devices.loggedOut'), after: rereadSessions })
  return (
    <li className="devices-row">
      <Icon name={ICONS[platform]} size={22} />
      <div className="devices-row-text">
        <div className="devices-name">
          <span id={nameId} className="qv-t-label qv-truncate">
            {deviceName}
          </span>
          {current && <Badge tone="accent">{t('devices.current')}</Badge>}
        </div>
        <div className="qv-t-caption qv-c-3">{[approxLocation, lastActive].filter(Boolean).join(' · ')}</div>
      </div>
      {!current && (
        <Button size="sm" variant="secondary" loading={isBusy} aria-describedby={nameId} onClick={end}>
          {t('devices.logout')}
        </Button>
      )}
    </li>
  )
}
