import { joinClassNames } from '@kelva/ui'
import type { CSSProperties, ReactNode } from 'react'
import './staffTable.css'

export interface StaffColumn {
  label: ReactNode
  /** Only screen readers need the heading, as over buttons. */
  hidden?: boolean
  /** Numbers, which are compared from their end. */
  numeric?: boolean
}

interface StaffTableProps {
  /** Names the table; a heading that stands above it can do that by `labelledBy`. */
  label?: string
  labelledBy?: string
  columns: readonly StaffColumn[]
  testId?: string
  /** Rows of as many cells as there are columns. */
  children: ReactNode
}

/** Tables of more columns become cards on a phone. */
const COLUMNS_ON_PHONES = 3

/** What the cards write above each value: the headings, as text for the style sheet. */
const labelsFor = (columns: readonly StaffColumn[]) =>
  Object.fromEntries(
    columns.map(({ label, hidden }, index) => [
      `--column-${index + 1}`,
      JSON.stringify(typeof label === 'string' && !hidden ? label : ''),
    ]),
  ) as CSSProperties

/** The table of the console. Where it has no room it scrolls by itself, not the page. */
export function StaffTable({ label, labelledBy, columns, testId, children }: StaffTableProps) {
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: without a mouse, only what has the focus scrolls.
    <div role="group" className="staff-table-room" aria-label={label} aria-labelledby={labelledBy} tabIndex={0}>
      <table
        className={joinClassNames('staff-table', columns.length > COLUMNS_ON_PHONES && 'is-wide')}
        style={labelsFor(columns)}
        data-testid={testId}
      >
        <thead>
          <tr>
            {columns.map(({ label: heading, hidden, numeric }, index) => (
              <th key={index} scope="col" className={joinClassNames(numeric && 'is-numeric')}>
                {hidden ? <span className="qv-sr">{heading}</span> : heading}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>{children}</tbody>
      </table>
    </div>
  )
}
