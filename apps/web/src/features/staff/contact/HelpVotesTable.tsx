/*
 * Shows how readers voted on the help articles within a chosen number of days. The days are local
 * state and go into the query, while the order and the percentages are worked out on the client by
 * byNeed and helpfulPercent. Without any votes a line of text takes the place of the table.
 */
import { STAFF_RANGE_DAYS, STAFF_RANGE_DEFAULT, type StaffRangeDays } from '@kelva/contract/staff/choices'
import { Badge, Segmented } from '@kelva/ui'
import { useId, useState } from 'react'
import { formatStaffNumber, StaffData, StaffPanel, StaffTable, useStaffI18n } from '../kit'
import { useHelpVotes } from './api'
import { byNeed, helpfulPercent } from './helpVotes'

/** The articles of the help centre that help their readers least. */
export function HelpVotesTable() {
  const { t, lang } = useStaffI18n()
  // One id ties the panel's title to the table, so assistive technology announces the table by its
  // visible heading.
  const titleId = useId()
  // The control works with strings: a range of 30 would be offered as "30" and turned back by
  // Number.
  const [days, setDays] = useState<StaffRangeDays>(STAFF_RANGE_DEFAULT)
  const query = useHelpVotes(days)
  // The rows are sorted with toSorted, which returns a new array; sorting in place would reorder
  // the cached answer during rendering. Their key joins language and article, because one article
  // can have votes in several languages: "en start" and "tr start" are two rows.
  return (
    <StaffPanel
      title={t('contact.votes')}
      titleId={titleId}
      description={t('contact.votesHelp')}
      actions={
        <Segmented
          label={t('contact.period')}
          value={String(days)}
          options={STAFF_RANGE_DAYS.map((count) => ({ value: String(count), label: t('contact.days', { count }) }))}
          onValueChange={(value) => setDays(Number(value) as StaffRangeDays)}
        />
      }
    >
      <StaffData query={query} rows={3}>
        {({ items }) =>
          items.length === 0 ? (
            <p className="qv-t-sm qv-c-3">{t('contact.votesEmpty')}</p>
          ) : (
            <StaffTable
              labelledBy={titleId}
              columns={[
                { label: t('contact.article') },
                { label: t('contact.yes'), numeric: true },
                { label: t('contact.no'), numeric: true },
                { label: t('contact.helpful'), numeric: true },
              ]}
            >
              {items.toSorted(byNeed).map((votes) => (
                <tr key={`${votes.lang} ${votes.article}`}>
                  <td>
                    <span className="staff-cell">
                      <code>{votes.article}</code>
                      <Badge tone="outline">{votes.lang.toUpperCase()}</Badge>
                    </span>
                  </td>
                  <td className="is-numeric">{formatStaffNumber(votes.yes, lang)}</td>
                  <td className="is-numeric">{formatStaffNumber(votes.no, lang)}</td>
                  <td className="is-numeric">{helpfulPercent(votes)}%</td>
                </tr>
              ))}
            </StaffTable>
          )
        }
      </StaffData>
    </StaffPanel>
  )
}
