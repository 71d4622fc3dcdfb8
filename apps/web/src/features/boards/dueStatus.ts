import type { BoardCard } from '@kelva/contract/boards'

const SOON_MS = 86_400_000

export type DueStatus = 'none' | 'done' | 'overdue' | 'soon' | 'later'

/** How urgent a card is at a moment. Without a date nothing is due, whatever has been ticked. */
export function dueStatus({ dueAt, dueDone }: Pick<BoardCard, 'dueAt' | 'dueDone'>, now = Date.now()): DueStatus {
  if (!dueAt) return 'none'
  if (dueDone) return 'done'
  const left = Date.parse(dueAt) - now
  if (left < 0) return 'overdue'
  return left < SOON_MS ? 'soon' : 'later'
}
