/*
 * Turns one health snapshot into a row of status items plus a badge that counts the troubled ones.
 * All judging happens in healthItems, which gives each service a state and a value to show; the
 * component then counts and draws those tuples without looking at the snapshot again. Backup ages
 * are measured against the snapshot's own generatedAt, so the viewer's clock has no influence on a
 * warning.
 */
import type { IsoTime, LocaleCode } from '@kelva/contract/records'
import type { SystemHealth } from '@kelva/contract/staff/overview'
import { Badge, Icon, type IconName } from '@kelva/ui'
import type { TFunction } from 'i18next'
import type { ReactNode } from 'react'
import { RelativeTime } from '../../../shell/parts/dates'
import { formatStaffNumber, MISSING, useStaffI18n } from '../kit'
import { StaffPanelLink } from './StaffPanelLink'

/** Backups are made every night, so an older one means a failure. */
const BACKUP_STALE_MS = 30 * 3_600_000

/**
 * Only 'warn' and 'down' count as problems; 'off' marks something deliberately absent. The state
 * also ends up in the CSS class and in a translation key.
 */
type HealthState = 'ok' | 'warn' | 'down' | 'off'

const HEALTH_STATE_ICONS: Record<HealthState, IconName> = { ok: 'check', warn: 'warning', down: 'close', off: 'info' }

/**
 * The id is both the React key and the last part of the item's translation key, so it must be
 * unique in the list.
 */
type HealthItem = [id: string, state: HealthState, value: ReactNode]

function healthItems(health: SystemHealth, t: TFunction, lang: LocaleCode): HealthItem[] {
  const { api, database, kv, worker, voice, queues, backups, desktop } = health
  const sum = (numbers: number[] = []) => numbers.reduce((total, number) => total + number, 0)
  // Without queues the optional chain gives undefined, which the default parameter of sum turns
  // into an empty list and so 0.
  const failed = sum(queues?.map((queue) => queue.failed))
  // Delayed jobs are counted as waiting: 3 waiting and 2 delayed show as 5.
  const waiting = sum(queues?.map((queue) => queue.waiting + queue.delayed))
  // A null latency leaves the suffix out, while 0 is still shown as "0 ms".
  const answering = (id: string, { ok, latencyMs }: SystemHealth['kv']): HealthItem => [
    id,
    ok ? 'ok' : 'down',
    t(ok ? 'health.running' : 'health.noAnswer') + (latencyMs === null ? '' : ` · ${latencyMs} ms`),
  ]
  // A backup that was never recorded is a warning, not 'off'. The comparison is strict: exactly 30
  // hours is still ok, one millisecond more warns.
  const backup = (id: string, at: IsoTime | null): HealthItem => {
    if (!at) return [id, 'warn', t('health.notRecorded')]
    const isStale = Date.parse(health.generatedAt) - Date.parse(at) > BACKUP_STALE_MS
    return [id, isStale ? 'warn' : 'ok', <RelativeTime key={id} date={at} />]
  }
  // Checking enabled first keeps a switched off voice service from being reported as unreachable.
  const media = (): HealthItem => {
    if (!voice.enabled) return ['voice', 'off', t('common.off')]
    return voice.available ? ['voice', 'ok', t('health.running')] : ['voice', 'down', t('health.unreachable')]
  }
  // The array order is the display order. The api and desktop items have a fixed 'ok', so they
  // can't add to the problem count.
  return [
    ['api', 'ok', api.release ?? api.environment],
    answering('db', database),
    answering('kv', kv),
    [
      'worker',
      worker.healthy ? 'ok' : 'warn',
      worker.lastRollupAt ? <RelativeTime key="worker" date={worker.lastRollupAt} /> : t('health.never'),
    ],
    media(),
    queues
      ? [
          'queues',
          failed > 0 ? 'warn' : 'ok',
          t('overview.health.queues', {
            waiting: formatStaffNumber(waiting, lang),
            failed: formatStaffNumber(failed, lang),
          }),
        ]
      : ['queues', 'off', t('overview.health.noQueues')],
    backup('backup', backups.local),
    backup('offsite', backups.offsite),
    ['desktop', 'ok', desktop.latestVersion ? `v${desktop.latestVersion}` : MISSING],
  ]
}

/** The state of all services at a glance. */
export function StaffHealthStrip({ health }: { health: SystemHealth }) {
  const { t, lang } = useStaffI18n()
  const items = healthItems(health, t, lang)
  const problems = items.filter(([, state]) => state === 'warn' || state === 'down').length
  return (
    <section className="staff-card staff-health" aria-labelledby="staff-health-title">
      <header className="staff-health-head">
        <h2 id="staff-health-title" className="qv-t-h3">
          {t('sections.health')}
        </h2>
        <Badge tone={problems > 0 ? 'warning' : 'success'}>
          {problems > 0 ? t('overview.health.problems', { count: problems }) : t('overview.health.fine')}
        </Badge>
        <StaffPanelLink to="/staff/health">{t('overview.health.details')}</StaffPanelLink>
      </header>
      <ul className="staff-health-items">
        {items.map(([id, state, value]) => (
          <li key={id} className={`staff-health-item is-${state}`}>
            <Icon name={HEALTH_STATE_ICONS[state]} size={16} />
            <span className="qv-t-caption qv-c-3">{t(`overview.health.items.${id}`)}</span>
            <span className="qv-t-sm">
              <span className="qv-sr">{`${t(`overview.health.states.${state}`)} — `}</span>
              {value}
            </span>
          </li>
        ))}
      </ul>
    </section>
  )
}
