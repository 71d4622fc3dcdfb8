import type { ReactNode } from 'react'
import { formatDayLabel } from '../../kitFormat'
import { useUiLocale, useUiText } from '../../locale'
import './ChatDividers.css'

export interface UnreadDividerProps {
  children?: ReactNode
  id?: string
  /** Drawn inside the row of a feed, where a separator has no place. */
  inFeed?: boolean
}

export function UnreadDivider({ children, id, inFeed = false }: UnreadDividerProps) {
  const text = useUiText()
  const label = children ?? text('chat.unread')
  const spoken = text('chat.unread.label')
  if (!inFeed) {
    return (
      <div className="qv-newdiv" id={id} role="separator" aria-label={spoken}>
        <span>{label}</span>
      </div>
    )
  }
  return (
    <div className="qv-newdiv" id={id}>
      <span aria-hidden="true">{label}</span>
      <span className="qv-sr">{spoken}</span>
    </div>
  )
}

export interface DayDividerProps {
  children?: ReactNode
  date?: Date
  inFeed?: boolean
}

export function DayDivider({ children, date, inFeed = false }: DayDividerProps) {
  const text = useUiText()
  const locale = useUiLocale()
  const label = children ?? (date ? formatDayLabel(date, locale, text) : text('chat.day.today'))
  const separator = !inFeed && { role: 'separator', 'aria-label': typeof label === 'string' ? label : undefined }
  return (
    <div className="qv-daydiv" {...separator}>
      <span>{label}</span>
    </div>
  )
}
