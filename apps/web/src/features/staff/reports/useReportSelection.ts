import { isOpenReport } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { useMemo, useState } from 'react'
import { type ReportFilters, type ReportSource, useReportList } from '../../moderation'

/** The server changes no more reports at once. */
const SELECTION_MAX = 50

const NOTHING: ReadonlySet<Snowflake> = new Set()

/** The selection after reports were selected, as far as there is room, or deselected. */
function select(selected: ReadonlySet<Snowflake>, ids: readonly Snowflake[], on: boolean) {
  const next = new Set(selected)
  for (const id of ids) {
    if (!on) next.delete(id)
    else if (next.size < SELECTION_MAX) next.add(id)
  }
  return next
}

/** The selection without reports that are closed or not listed any more; the same object when all are still there. */
function keepOpen(selected: ReadonlySet<Snowflake>, open: ReadonlySet<Snowflake>) {
  const kept = [...selected].filter((id) => open.has(id))
  return kept.length === selected.size ? selected : new Set(kept)
}

/**
 * The reports that a bulk change will affect. The list is followed also while a case is shown instead of it: a report
 * that is closed meanwhile, here or by a colleague, must not be closed a second time.
 */
export function useReportSelection(source: ReportSource, filters: ReportFilters) {
  const [chosen, setChosen] = useState(NOTHING)
  const { data } = useReportList(source, filters)
  const open = useMemo(
    () => data && new Set(data.pages.flatMap(({ reports }) => reports.filter(isOpenReport).map((report) => report.id))),
    [data],
  )
  const selected = open ? keepOpen(chosen, open) : chosen
  // For good: a report that is reopened later must not be selected again.
  if (selected !== chosen) setChosen(selected)
  return {
    selected,
    change: (ids: readonly Snowflake[], on: boolean) => setChosen((current) => select(current, ids, on)),
    clear: () => setChosen(NOTHING),
  }
}
