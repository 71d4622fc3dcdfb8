import { isOpenReport } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { useMemo, useState } from 'react'
import { type ReportFilters, type ReportSource, useReportList } from '../../moderation'

/** The platform changes no more at once. */
const SELECTION_MAX = 50

const NOTHING: ReadonlySet<Snowflake> = new Set()

/** The selection after some reports were ticked, as far as there is room, or unticked. */
function select(selected: ReadonlySet<Snowflake>, ids: readonly Snowflake[], on: boolean) {
  const next = new Set(selected)
  for (const id of ids) {
    if (!on) next.delete(id)
    else if (next.size < SELECTION_MAX) next.add(id)
  }
  return next
}

/** The selection without reports that have left the list or are closed; the same one when all are still there. */
function keepOpen(selected: ReadonlySet<Snowflake>, open: ReadonlySet<Snowflake>) {
  const kept = [...selected].filter((id) => open.has(id))
  return kept.length === selected.size ? selected : new Set(kept)
}

/**
 * Which reports a change of many will meet. The list is followed while a case is open in its place too: what somebody
 * closes there, or a colleague anywhere, must not be closed a second time by those who still have it selected.
 */
export function useReportSelection(source: ReportSource, filters: ReportFilters) {
  const [chosen, setChosen] = useState(NOTHING)
  const { data } = useReportList(source, filters)
  const open = useMemo(
    () => data && new Set(data.pages.flatMap(({ reports }) => reports.filter(isOpenReport).map((report) => report.id))),
    [data],
  )
  const selected = open ? keepOpen(chosen, open) : chosen
  // For good: a report that is opened again later was not chosen again.
  if (selected !== chosen) setChosen(selected)
  return {
    selected,
    change: (ids: readonly Snowflake[], on: boolean) => setChosen((current) => select(current, ids, on)),
    clear: () => setChosen(NOTHING),
  }
}
