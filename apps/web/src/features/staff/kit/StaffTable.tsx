import { joinClassNames } from '@kelva/ui'
import type { CSSProperties, ReactNode } from 'react'
import './staffTable.css'

export interface StaffColumn {
  label: ReactNode
  /** The heading is only for screen readers, for example above buttons. */
  hidden?: boolean
  /** Numbers are aligned at their end, so that they can be compared. */
  numeric?: boolean
}

interface StaffTableProps {
  /** The name of the table; for a visible heading use `labelledBy` instead. */
  label?: string
  labelledBy?: string
  columns: readonly StaffColumn[]
  testId?: string
  /** Rows with one cell for each column. */
  children: ReactNode
}

/** Tables with more columns become cards on a phone. */
const COLUMNS_ON_PHONES = 3

/** The labels above the values of a card: the headings, as text for the style sheet. */
const labelsFor = (columns: readonly StaffColumn[]) =>
  Object.fromEntries(
    columns.map(({ label, hidden }, index) => [
      `--column-${index + 1}`,
      JSON.stringify(typeof label === 'string' && !hidden ? label : ''),
    ]),
  ) as CSSProperties

/** The table of the console. If it is too wide it scrolls itself, not the page. */
export function StaffTable({ label, labelledBy, columns, testId, children }: StaffTableProps) {
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: keyboard users can scroll only a focused element.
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
