/** Which cards of a board show. */

import type { BoardCard } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { toLowerTr } from '@kelva/shared/folding'
import { dueStatus } from '../dueStatus'

const DUE_WEEK_MS = 604_800_000

export const DUE_WINDOWS = ['all', 'overdue', 'week', 'none'] as const
export type DueWindow = (typeof DUE_WINDOWS)[number]

export interface CardFilter {
  /** Only cards of the signed-in user. */
  mine: boolean
  assignee: Snowflake | null
  label: Snowflake | null
  due: DueWindow
  /** Part of a title. */
  q: string
}

export const EMPTY_CARD_FILTER: CardFilter = { mine: false, assignee: null, label: null, due: 'all', q: '' }

export const isFilterActive = ({ mine, assignee, label, due, q }: CardFilter): boolean =>
  mine || assignee !== null || label !== null || due !== 'all' || q.trim() !== ''

export function cardMatchesFilter(
  card: BoardCard,
  { mine, assignee, label, due, q }: CardFilter,
  meId: Snowflake | null | undefined,
  now = Date.now(),
): boolean {
  if (mine && !(meId && card.assigneeIds.includes(meId))) return false
  if (assignee !== null && !card.assigneeIds.includes(assignee)) return false
  if (label !== null && !card.labelIds.includes(label)) return false
  return isDueWithin(card, due, now) && toLowerTr(card.title).includes(toLowerTr(q.trim()))
}

function isDueWithin(card: BoardCard, due: DueWindow, now: number): boolean {
  if (due === 'all') return true
  const status = dueStatus(card, now)
  if (due !== 'week') return status === due
  return (status === 'soon' || status === 'later') && Date.parse(card.dueAt!) - now <= DUE_WEEK_MS
}
