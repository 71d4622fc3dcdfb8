/** The small marks of a card, on its tile and in its dialog. */

import type { BoardCard, BoardLabel, BoardPriority } from '@kelva/contract/boards'
import { roleColorVar } from '@kelva/tokens/roleColors'
import { Icon, joinClassNames } from '@kelva/ui'
import type { TFunction } from 'i18next'
import type { CSSProperties, ReactNode } from 'react'
import { dueStatus } from '../dueStatus'
import './chips.css'

const NO_BREAK_SPACE = '\u00a0'

/** A label in its colour. One without a name is a patch of colour. */
export function LabelChip({ label, large = false }: { label: BoardLabel; large?: boolean }) {
  const style = { '--board-label': roleColorVar(label.color, 'var(--role-slate)') } as CSSProperties
  return (
    <span className={joinClassNames('board-label', large && 'is-large')} style={style} title={label.name || undefined}>
      {label.name || NO_BREAK_SPACE}
    </span>
  )
}

export function PriorityChip({ priority, t }: { priority: BoardPriority; t: TFunction }) {
  return (
    <span className={`board-chip board-pri is-${priority.toLowerCase()}`}>
      <Icon name="flame" size={12} />
      {t(`priority.${priority}`)}
    </span>
  )
}

type Dated = Pick<BoardCard, 'dueAt' | 'dueDone'>

/** The due time in the tone of its urgency. */
export function DueChip({ card, t, children }: { card: Dated; t: TFunction; children: ReactNode }) {
  const status = dueStatus(card)
  return (
    <span className={`board-chip board-due is-${status}`} title={t(`due.${status}`)}>
      <Icon name={status === 'done' ? 'check' : 'clock'} size={12} />
      {children}
    </span>
  )
}
