import { toLowerTr } from '@kelva/shared/folding'

/** In hours. */
export const POLL_DURATIONS = [1, 4, 8, 24, 72, 168] as const

export interface PollRow {
  /** The row's identity, which stays the same wherever the row is. */
  key: number
  text: string
  emoji: string | null
}

export type PollProblem = 'question' | 'options' | 'duplicate'

/** The first thing that keeps a poll from being sent. */
export function pollProblem(question: string, rows: readonly PollRow[]): PollProblem | null {
  if (!question.trim()) return 'question'
  const options = rows.map(({ text }) => toLowerTr(text.trim())).filter(Boolean)
  if (options.length < 2) return 'options'
  return new Set(options).size < options.length ? 'duplicate' : null
}
