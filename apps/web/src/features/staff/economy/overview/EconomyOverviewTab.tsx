/*
 * Draws the economy overview from one answer that is read again at an interval: a banner for the
 * present mode, tiles with the figures, two charts by day and a table by rule. StaffData receives
 * the query and hands the loaded overview to the parts, which request nothing themselves. Money
 * arrives in kuruş except for the budget, which is in lira and has to be converted before it is
 * formatted.
 */
import type { EconomyOverview } from '@kelva/contract/staff/economy'
import type { EconomyMode } from '@kelva/contract/staff/settings'
import { Banner, type BannerProps } from '@kelva/ui'
import { useMemo } from 'react'
import { formatStaffNumber, StaffBlock, StaffData, StaffTable, StaffTile, TrendChart, useStaffI18n } from '../../kit'
import { formatTryRounded } from '../../storefront/values'
import { useEconomyOverview } from '../api'
import { useRuleName } from '../useRuleName'
import '../../kit/staffGrids.css'

/**
 * The Record type demands an entry for each mode, so a new mode does not compile until its tone is
 * decided. Undefined passes no tone to the banner.
 */
const ECONOMY_MODE_TONES: Record<EconomyMode, BannerProps['tone']> = {
  off: undefined,
  shadow: 'accent',
  staff: 'warning',
  live: 'warning',
}

/** The present month until today. */
export function EconomyOverviewTab() {
  const { t } = useStaffI18n()
  const query = useEconomyOverview()
  return (
    <StaffData query={query} rows={6}>
      {(overview) => (
        <>
          <Banner tone={ECONOMY_MODE_TONES[overview.mode]} icon={overview.mode === 'live' ? 'check' : 'info'}>
            {t(`economy.modeBanner.${overview.mode}`)}
          </Banner>
          <Tiles overview={overview} />
          <Charts overview={overview} />
          <Rules overview={overview} />
        </>
      )}
    </StaffData>
  )
}

/** How much of the month's budget is used, in per cent; null without a budget. */
export const budgetShare = ({ budgetTry, monthCostKurus }: Pick<EconomyOverview, 'budgetTry' | 'monthCostKurus'>) =>
  budgetTry > 0 ? Math.round(monthCostKurus / budgetTry) : null

/**
 * Gives no tone below 75, a warning from 75 to 89 and danger from 90. The share is already rounded
 * when it gets here, so 74.5 per cent of the budget counts as 75 and warns, and 89.5 per cent
 * counts as 90 and shows danger.
 */
const budgetTone = (share: number | null) => {
  if (share === null || share < 75) return undefined
  return share < 90 ? 'warning' : 'danger'
}

function Tiles({ overview }: { overview: EconomyOverview }) {
  const { t, lang } = useStaffI18n()
  const { month, pending, referenceValueKurus, budgetTry, monthCostKurus, multiplier, openRiskFlags } = overview
  const count = (value: number) => formatStaffNumber(value, lang)
  // Calculated once for both the hint and the tone of the budget tile, so the two cannot disagree.
  // It is null for a budget of zero, and the tile then says that there is none and has no tone.
  const share = budgetShare(overview)
  // Some hints depend on the data. The circulating tile mentions pending ZEL only when it is not
  // zero. The budget is multiplied by 100 because formatTryRounded is given kuruş in the other
  // tiles: 5000 lira go in as 500,000. The multiplier tile explains its computed value and ceiling
  // only when multiplier.at is set, and otherwise shows the text for a multiplier that was never
  // set.
  return (
    <div className="staff-tiles">
      <StaffTile
        label={t('economy.tiles.distributed')}
        value={count(overview.distributed)}
        hint={t('economy.tiles.month', { month })}
        testId="economy-distributed"
      />
      <StaffTile
        label={t('economy.tiles.demand')}
        value={count(overview.demand)}
        hint={t('economy.tiles.demandHint')}
      />
      <StaffTile label={t('economy.tiles.spent')} value={count(overview.spent)} />
      <StaffTile label={t('economy.tiles.expired')} value={count(overview.expired)} />
      <StaffTile
        label={t('economy.tiles.circulating')}
        value={count(overview.circulating)}
        hint={pending !== 0 && t('economy.tiles.pending', { value: count(pending) })}
      />
      <StaffTile
        label={t('economy.tiles.liability')}
        value={formatTryRounded(overview.liabilityKurus, lang)}
        hint={t('economy.tiles.liabilityHint', { value: referenceValueKurus })}
      />
      <StaffTile
        label={t('economy.tiles.budget')}
        value={budgetTry ? formatTryRounded(budgetTry * 100, lang) : t('economy.tiles.noBudget')}
        hint={
          share === null
            ? t('economy.tiles.noBudgetHint')
            : t('economy.tiles.budgetUsed', { value: share, cost: formatTryRounded(monthCostKurus, lang) })
        }
        tone={budgetTone(share)}
      />
      <StaffTile
        label={t('economy.tiles.multiplier')}
        value={`%${multiplier.effectivePercent}`}
        hint={
          multiplier.at
            ? t('economy.tiles.multiplierHint', {
                computed: multiplier.computedPercent,
                ceiling: multiplier.ceilingPercent,
              })
            : t('economy.tiles.multiplierNever')
        }
        testId="economy-multiplier"
      />
      <StaffTile label={t('economy.tiles.wallets')} value={count(overview.wallets)} />
      <StaffTile
        label={t('economy.tiles.risk')}
        value={count(openRiskFlags)}
        tone={openRiskFlags === 0 ? undefined : 'warning'}
      />
    </div>
  )
}

/**
 * The headlines are the overview's own totals, not sums of the plotted days, so both charts agree
 * with the tiles for distributed and demand.
 */
function Charts({ overview: { days, demand, distributed } }: { overview: EconomyOverview }) {
  const { t, lang } = useStaffI18n()
  // Accepts null and undefined as well, so a chart can have a missing value formatted without
  // checking it first.
  const format = (value: number | null | undefined) => formatStaffNumber(value, lang)
  // The memo keeps the same array until days changes, so rendering again for another reason does
  // not hand the chart new points.
  const asked = useMemo(() => days.map((one) => ({ day: one.day, value: one.demand })), [days])
  const granted = useMemo(() => days.map((one) => ({ day: one.day, value: one.granted })), [days])
  return (
    <div className="staff-panels">
      <TrendChart
        title={t('economy.charts.demand')}
        points={asked}
        headline={format(demand)}
        format={format}
        testId="economy-chart-demand"
      />
      <TrendChart
        title={t('economy.charts.granted')}
        points={granted}
        headline={format(distributed)}
        format={format}
        testId="economy-chart-granted"
      />
    </div>
  )
}

function Rules({ overview: { month, byRule } }: { overview: EconomyOverview }) {
  const { t, lang } = useStaffI18n()
  const ruleName = useRuleName()
  // These names set the header's order and complete its text keys. The cells of each row are
  // written out by hand in the same order, so a new or moved column must be changed in both
  // places.
  const columns = ['rule', 'awards', 'demand', 'granted'] as const
  return (
    <StaffBlock title={t('economy.byRule.title', { month })} titleId="staff-economy-rules">
      {byRule.length === 0 ? (
        <p className="qv-t-sm qv-c-3">{t('economy.byRule.empty')}</p>
      ) : (
        <StaffTable
          labelledBy="staff-economy-rules"
          columns={columns.map((name) => ({ label: t(`economy.byRule.${name}`), numeric: name !== 'rule' }))}
        >
          {byRule.map(({ ruleCode, ...numbers }) => (
            <tr key={ruleCode}>
              <td>{ruleName(ruleCode)}</td>
              <td className="is-numeric">{formatStaffNumber(numbers.awards, lang)}</td>
              <td className="is-numeric">{formatStaffNumber(numbers.demand, lang)}</td>
              <td className="is-numeric">{formatStaffNumber(numbers.granted, lang)}</td>
            </tr>
          ))}
        </StaffTable>
      )}
    </StaffBlock>
  )
}
