/*
 * Shows how the sessions are spread over the desktop versions, as a list of bars. The panel turns
 * each version into a labelled row and supplies the wording for its count; the bar list adds up
 * the values and works out the shares. It knows nothing about versions itself.
 */
import type { StaffOverview } from '@kelva/contract/staff/overview'
import { formatStaffNumber, StaffPanel, useStaffI18n } from '../kit'
import { formatShare } from './metrics'

/** So that even a few among thousands are visible. */
const LEAST_BAR = 0.02

/** The desktop versions in use, to be checked before the minimum version excludes some. */
export function StaffDesktopVersions({ overview: { desktopVersions } }: { overview: StaffOverview }) {
  const { t, lang } = useStaffI18n()
  const title = t('overview.desktop.title')
  return (
    <StaffPanel title={title} description={t('overview.desktop.lead')}>
      {desktopVersions.length > 0 ? (
        <StaffShareBars
          label={title}
          rows={desktopVersions.map(({ version, sessions }) => ({
            key: version,
            label: version === 'unknown' ? t('overview.desktop.unknown') : `v${version}`,
            value: sessions,
          }))}
          format={(value) => t('overview.desktop.sessions', { count: value, value: formatStaffNumber(value, lang) })}
        />
      ) : (
        <p className="qv-t-sm qv-c-3">{t('overview.desktop.empty')}</p>
      )}
    </StaffPanel>
  )
}

interface StaffShareBarsProps {
  label: string
  rows: readonly { key: string; label: string; value: number }[]
  /**
   * Formats the count alone; the list appends the share to it.
   */
  format: (value: number) => string
}

/** The parts of a whole, each with its bar. */
function StaffShareBars({ label, rows, format }: StaffShareBarsProps) {
  const { lang } = useStaffI18n()
  // If every value is 0, the sum is replaced by 1. The shares then become 0 instead of NaN from 0
  // / 0.
  const total = rows.reduce((sum, { value }) => sum + value, 0) || 1
  return (
    <ul className="staff-shares" aria-label={label}>
      {rows.map((row) => {
        // The text shows this true share, while the bar has a minimum width. With 3 of 10000
        // sessions the share is 0.0003, yet the bar is 2% wide.
        const share = row.value / total
        return (
          <li key={row.key}>
            <span className="qv-t-sm">{row.label}</span>
            <span className="qv-t-caption qv-c-3">{`${format(row.value)} · ${formatShare(share, lang)}`}</span>
            <span className="staff-share-bar" aria-hidden="true">
              <span style={{ width: `${Math.max(LEAST_BAR, share) * 100}%` }} />
            </span>
          </li>
        )
      })}
    </ul>
  )
}
