/*
 * Turns one health report into tiles, panels of facts and a table of queues. The component keeps
 * no state: each new report passed in is drawn from scratch, and small local helpers pick the text
 * and tone for a check, a switch or a time that may be null. The same database check appears
 * twice, as a tile with its latency and as a badge in its panel. The queue table stands apart
 * because its data may be null as a whole, while the rest of the report is still shown.
 */
import type { IsoTime } from '@kelva/contract/records'
import type { HealthQueue, SystemHealth } from '@kelva/contract/staff/overview'
import { Badge } from '@kelva/ui'
import type { TFunction } from 'i18next'
import type { ReactNode } from 'react'
import { RelativeTime } from '../../../shell/parts/dates'
import {
  formatStaffBytes,
  formatStaffNumber,
  MISSING,
  StaffFactList,
  StaffPanel,
  StaffTable,
  StaffTile,
  useStaffI18n,
} from '../kit'
import '../kit/staffGrids.css'
import './health.css'

const HOUR_SEC = 3600
const DAY_SEC = 24 * HOUR_SEC

/**
 * Shows only the largest whole unit, rounded down. 86,400 seconds gives 1 day, 86,399 gives 23
 * hours, 3,599 gives 59 minutes, and anything under a minute gives 0 minutes.
 */
function uptimeText(seconds: number, t: TFunction): string {
  // The larger limit must be tested first: a two-day uptime also passes the hour test and would
  // read as 48 hours.
  if (seconds >= DAY_SEC) return t('health.uptime.days', { count: Math.floor(seconds / DAY_SEC) })
  if (seconds >= HOUR_SEC) return t('health.uptime.hours', { count: Math.floor(seconds / HOUR_SEC) })
  return t('health.uptime.minutes', { count: Math.floor(seconds / 60) })
}

export function SystemHealthDetails({ health }: { health: SystemHealth }) {
  const { t, lang } = useStaffI18n()
  const { api, database, kv, worker, voice, push, errorTracking, desktop, backups, queues } = health
  const onOff = (isOn: boolean) => t(isOn ? 'common.on' : 'common.off')
  // `missing` is a translation key, not a finished text. It lets the worker say that it has never
  // run, while a backup says that nothing is recorded.
  const when = (at: IsoTime | null, missing: string): ReactNode => (at ? <RelativeTime date={at} /> : t(missing))
  // Takes the type of the cache check, but the database fits too, since only `ok` and `latencyMs`
  // are read. The latency is compared with null, so a measured 0 still shows as "0 ms" and not as
  // missing.
  const answering = (label: string, { ok, latencyMs }: SystemHealth['kv']) => (
    <StaffTile
      label={t(label)}
      value={t(ok ? 'health.running' : 'health.noAnswer')}
      hint={latencyMs === null ? MISSING : `${latencyMs} ms`}
      tone={ok ? undefined : 'danger'}
    />
  )

  // Elements placed in `rows` carry a key because they sit in array literals. Voice has three
  // outcomes: switched off, running or unreachable. `available` counts only while voice is
  // enabled, so a service that was turned off on purpose gets no red badge. The modes are joined
  // into one line, and an empty object gives an empty string. The time at the bottom is that of
  // the report itself, which tells readers how old the figures are.
  return (
    <>
      <div className="staff-tiles">
        {answering('health.database', database)}
        {answering('health.cache', kv)}
        <StaffTile
          label={t('health.worker')}
          value={t(worker.healthy ? 'health.running' : 'health.behind')}
          hint={when(worker.lastRollupAt, 'health.never')}
          tone={worker.healthy ? undefined : 'warning'}
        />
        <StaffTile
          label={t('health.connections')}
          value={formatStaffNumber(api.gatewaySessions, lang)}
          hint={t('health.connectionsHint')}
        />
      </div>
      <div className="staff-panels staff-health-panels">
        <StaffPanel title={t('health.api.title')}>
          <StaffFactList
            rows={[
              [t('health.api.release'), api.release ?? MISSING],
              [t('health.api.environment'), api.environment],
              [t('health.api.node'), api.node],
              [t('health.api.uptime'), uptimeText(api.uptimeSec, t)],
              [
                t('health.api.modes'),
                Object.entries(api.modes)
                  .map(([name, mode]) => `${name}: ${mode}`)
                  .join(' · '),
              ],
            ]}
          />
        </StaffPanel>
        <StaffPanel title={t('health.database')}>
          <StaffFactList
            rows={[
              [t('health.db.state'), <HealthBadge key="state" check={database.ok} />],
              [t('health.db.size'), formatStaffBytes(database.sizeBytes, lang)],
              [t('health.db.migrations'), formatStaffNumber(database.migrations, lang)],
              [
                t('health.db.latestMigration'),
                database.latestMigration ? (
                  <code key="migration" className="qv-t-mono">
                    {database.latestMigration}
                  </code>
                ) : (
                  MISSING
                ),
              ],
            ]}
          />
        </StaffPanel>
        <StaffPanel title={t('health.services.title')}>
          <StaffFactList
            rows={[
              [
                t('health.services.voice'),
                voice.enabled ? (
                  <HealthBadge
                    key="voice"
                    check={voice.available}
                    label={t(voice.available ? 'health.running' : 'health.unreachable')}
                  />
                ) : (
                  t('common.off')
                ),
              ],
              [t('health.services.push'), onOff(push)],
              [t('health.services.errorTracking'), onOff(errorTracking)],
              [
                t('health.services.desktop'),
                t('health.services.versions', { latest: desktop.latestVersion ?? MISSING, min: desktop.minVersion }),
              ],
            ]}
          />
        </StaffPanel>
        <StaffPanel title={t('health.backups.title')}>
          <StaffFactList
            rows={[
              [t('health.backups.local'), when(backups.local, 'health.notRecorded')],
              [t('health.backups.offsite'), when(backups.offsite, 'health.notRecorded')],
            ]}
          />
        </StaffPanel>
      </div>
      <QueueTable queues={queues} />
      <p className="qv-t-caption qv-c-3">
        {t('health.measured')} <RelativeTime date={health.generatedAt} />
      </p>
    </>
  )
}

/**
 * The tone follows `check` alone; `label` replaces just the words. A caller with its own label
 * must therefore choose it from the same condition, as the voice row does, or colour and text will
 * disagree.
 */
function HealthBadge({ check, label }: { check: boolean; label?: string }) {
  const { t } = useStaffI18n()
  return <Badge tone={check ? 'success' : 'danger'}>{label ?? t(check ? 'health.running' : 'health.noAnswer')}</Badge>
}

/**
 * Drives both the column titles and the cells, so the two stay in the same order. Each entry must
 * be a numeric property of a queue and also have a text under `health.queues`.
 */
const COUNTS = ['waiting', 'active', 'delayed', 'failed'] as const

/**
 * Null means that the counts could not be given and shows a sentence instead of the table. An
 * empty array is not null, so it still gives a table, without queue rows. The heading's fixed id
 * names both the section and the table, so this can appear only once on a page.
 */
function QueueTable({ queues }: { queues: HealthQueue[] | null }) {
  const { t, lang } = useStaffI18n()
  return (
    <section className="staff-health-queues" aria-labelledby="staff-queues-title">
      <h2 id="staff-queues-title" className="qv-t-h3">
        {t('health.queues.title')}
      </h2>
      {queues ? (
        <StaffTable
          labelledBy="staff-queues-title"
          columns={[
            { label: t('health.queues.name') },
            ...COUNTS.map((count) => ({ label: t(`health.queues.${count}`), numeric: true })),
          ]}
        >
          {queues.map((queue) => (
            <tr key={queue.queue}>
              <td>
                <code className="qv-t-mono">{queue.queue}</code>
              </td>
              {COUNTS.map((count) => {
                const text = formatStaffNumber(queue[count], lang)
                // The test uses the raw number, since `text` is already formatted for the
                // language. 3 failed jobs get a red badge, 0 stays plain, and the other counts are
                // never marked.
                return (
                  <td key={count} className="is-numeric">
                    {count === 'failed' && queue.failed > 0 ? <Badge tone="danger">{text}</Badge> : text}
                  </td>
                )
              })}
            </tr>
          ))}
        </StaffTable>
      ) : (
        <p className="qv-t-sm qv-c-3">{t('health.queues.unavailable')}</p>
      )}
    </section>
  )
}
