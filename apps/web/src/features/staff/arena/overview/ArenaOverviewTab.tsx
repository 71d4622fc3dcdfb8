/*
 * Shows the arena's figures for a chosen number of days. ArenaOverviewTab holds the range and
 * passes it to the query; each answer goes to Figures, which spreads it over tiles, a table of
 * waits, meters for the trust bands and a table of returning players. These parts share
 * useFigures, so numbers, rates and waits look the same everywhere and follow the staff member's
 * language. None of them keeps state of its own.
 */
import { ARENA_OVERVIEW_DAYS, ARENA_TRUST_BANDS } from '@kelva/contract/arena'
import type { ArenaOverviewStats, Retention } from '@kelva/contract/staff/arena'
import { STAFF_RANGE_DEFAULT, type StaffRangeDays } from '@kelva/contract/staff/choices'
import { Meter, Segmented } from '@kelva/ui'
import { useState } from 'react'
import { localeTag } from '../../../../core/texts/format'
import { formatStaffNumber, MISSING, StaffBlock, StaffData, StaffTable, StaffTile, useStaffI18n } from '../../kit'
import { useArenaOverview } from '../api'
import '../staffArena.css'

/** Longer waits are shown in minutes. */
const SECONDS_SHOWN = 90

/** The number of players, the quality of the matches, and how many players return. */
export function ArenaOverviewTab() {
  const { t } = useStaffI18n()
  const [days, setDays] = useState<StaffRangeDays>(STAFF_RANGE_DEFAULT)
  // Segmented works with strings, so the days are turned into text and back. The cast holds
  // because the options come from ARENA_OVERVIEW_DAYS. The query hook is called within the JSX but
  // on every render, as hooks require; it must not move into a condition or into the render
  // function.
  return (
    <>
      <div>
        <Segmented
          label={t('arena.overview.range')}
          value={String(days)}
          options={ARENA_OVERVIEW_DAYS.map((count) => ({
            value: String(count),
            label: t('arena.overview.days', { count }),
          }))}
          onValueChange={(value) => setDays(Number(value) as StaffRangeDays)}
        />
      </div>
      <StaffData query={useArenaOverview(days)} live rows={4}>
        {(stats) => <Figures stats={stats} />}
      </StaffData>
    </>
  )
}

/** Returns functions that format the overview's numbers. */
function useFigures() {
  const { t, lang } = useStaffI18n()
  // The percent style multiplies by 100, so rates have to arrive as fractions: 0.1234 is shown as
  // 12.3 % in the notation of the language.
  const percent = new Intl.NumberFormat(localeTag(lang), { style: 'percent', maximumFractionDigits: 1 })
  return {
    t,
    count: (value: number) => formatStaffNumber(value, lang),
    // Null means that there is no rate and gives the placeholder, whereas a rate of 0 is a real
    // result and is shown as 0 %.
    rate: (value: number | null) => (value === null ? MISSING : percent.format(value)),
    wait: (seconds: number | null) => {
      if (seconds === null) return MISSING
      // 89 seconds are still shown as seconds; 90 already become 1.5 minutes.
      if (seconds < SECONDS_SHOWN) return t('arena.overview.seconds', { count: seconds })
      // Rounds to a tenth of a minute, which is six seconds: 100 / 6 is 16.67, rounded 17, so 1.7
      // minutes. Dividing by 60 before rounding would lose the decimal.
      const minutes = Math.round(seconds / 6) / 10
      return t('arena.overview.minutes', { count: minutes.toLocaleString(localeTag(lang)) })
    },
  }
}

function Figures({ stats }: { stats: ArenaOverviewStats }) {
  const { t, count, rate } = useFigures()
  const { live, readyCheck, sessions, ratings, squads, reviewFlags } = stats
  // The heading of the second block takes its days from the answer and not from the selected
  // range, so it describes the figures that stand below it. Rates come with the counts behind them
  // as a hint, because a high rate from a few cases says little.
  return (
    <>
      <StaffBlock title={t('arena.overview.live')}>
        <div className="staff-tiles">
          <StaffTile label={t('arena.overview.searching')} value={count(live.searching)} />
          <StaffTile label={t('arena.overview.pendingMatches')} value={count(live.proposals)} />
          <StaffTile label={t('arena.overview.activeSessions')} value={count(live.activeSessions)} />
          <StaffTile label={t('arena.overview.openListings')} value={count(live.openListings)} />
        </div>
      </StaffBlock>
      <StaffBlock title={t('arena.overview.inRange', { count: stats.days })}>
        <div className="staff-tiles">
          <StaffTile
            label={t('arena.overview.acceptRate')}
            value={rate(readyCheck.acceptRate)}
            hint={t('arena.overview.acceptHint', {
              accepted: count(readyCheck.accepted),
              answers: count(readyCheck.answers),
            })}
          />
          <StaffTile
            label={t('arena.overview.longSessions')}
            value={rate(sessions.share)}
            hint={t('arena.overview.longHint', { long: count(sessions.over10Min), started: count(sessions.started) })}
          />
          <StaffTile
            label={t('arena.overview.rematchRate')}
            value={rate(ratings.rematchRate)}
            hint={t('arena.overview.rematchHint', { count: ratings.counted })}
          />
          <StaffTile
            label={t('arena.overview.squads')}
            value={count(squads.formed)}
            hint={t('arena.overview.squadsHint', { share: rate(squads.share), checked: count(squads.checked) })}
          />
          <StaffTile
            label={t('arena.overview.reviewFlags')}
            value={count(reviewFlags.opened)}
            hint={t('arena.overview.reviewHint', { count: reviewFlags.open })}
          />
        </div>
      </StaffBlock>
      <StaffBlock title={t('arena.overview.waits')}>
        <Waits waits={stats.waits} />
      </StaffBlock>
      <StaffBlock title={t('arena.overview.bands')}>
        <ArenaTrustBands bands={stats.bands} />
      </StaffBlock>
      <StaffBlock title={t('arena.overview.retention')} lead={t('arena.overview.retentionLead')}>
        <RetentionTable retention={stats.retention} />
      </StaffBlock>
    </>
  )
}

function Waits({ waits }: Pick<ArenaOverviewStats, 'waits'>) {
  const { t, count, wait } = useFigures()
  // Returns after the hook has run, and replaces a table that would have nothing but headings.
  if (waits.length === 0) return <p className="qv-t-caption qv-c-3">{t('arena.overview.noMatches')}</p>
  // A game can have one row for each mode, so the key needs both the game and the mode.
  return (
    <StaffTable
      label={t('arena.overview.waits')}
      columns={[
        { label: t('arena.overview.game') },
        { label: t('arena.overview.mode') },
        { label: t('arena.overview.matches'), numeric: true },
        { label: t('arena.overview.median'), numeric: true },
        { label: t('arena.overview.p90'), numeric: true },
      ]}
    >
      {waits.map(({ gameId, gameName, mode, matches, medianSeconds, p90Seconds }) => (
        <tr key={`${gameId} ${mode}`}>
          <td>{gameName}</td>
          <td>{t(`arena.modes.${mode}`)}</td>
          <td className="is-numeric">{count(matches)}</td>
          <td className="is-numeric">{wait(medianSeconds)}</td>
          <td className="is-numeric">{wait(p90Seconds)}</td>
        </tr>
      ))}
    </StaffTable>
  )
}

function ArenaTrustBands({ bands }: Pick<ArenaOverviewStats, 'bands'>) {
  const { t, count } = useFigures()
  // The sum of all bands is the full length of every meter, so each shows its share of the
  // players: with bands of 6, 3 and 1, the first fills six tenths. The lower limit of 1 matters
  // when every band is 0, as the meters would otherwise have an empty range.
  const all = Math.max(
    1,
    ARENA_TRUST_BANDS.reduce((sum, band) => sum + bands[band], 0),
  )
  return (
    <div className="staff-arena-bands">
      {ARENA_TRUST_BANDS.map((band) => (
        <Meter
          key={band}
          size="sm"
          tone="normal"
          label={t(`arena.overview.band.${band}`)}
          value={bands[band]}
          max={all}
          valueText={count(bands[band])}
        />
      ))}
    </div>
  )
}

function RetentionTable({ retention }: Pick<ArenaOverviewStats, 'retention'>) {
  const { t, count, rate } = useFigures()
  // The member rate is renamed to share because the formatter of that name is needed in the same
  // expression. With a null rate the cell shows the placeholder but still gives both counts.
  const cell = ({ rate: share, retained, cohort }: Retention) =>
    t('arena.overview.ofCohort', { rate: rate(share), retained: count(retained), cohort: count(cohort) })
  // The constant tuple keeps the two group names as literal types, so they can index retention and
  // complete the text key. The cells show how many of each group came back, for D7 and D30.
  return (
    <StaffTable
      label={t('arena.overview.retention')}
      columns={[{ label: t('arena.overview.group') }, { label: 'D7' }, { label: 'D30' }]}
    >
      {(['arena', 'others'] as const).map((group) => (
        <tr key={group}>
          <td>{t(`arena.overview.cohort.${group}`)}</td>
          <td>{cell(retention[group].d7)}</td>
          <td>{cell(retention[group].d30)}</td>
        </tr>
      ))}
    </StaffTable>
  )
}
