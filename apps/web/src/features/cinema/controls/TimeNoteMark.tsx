import type { SalonNote } from '@kelva/contract/cinema'
import { Tooltip } from '@kelva/ui'
import { genitiveSuffix } from '../../../core/texts/caseEndings'
import { formatPlaybackTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'

interface TimeNoteMarkProps {
  note: SalonNote
  /** Absent when the author has left. */
  authorName?: string
  durationMs: number
  onPick: (note: SalonNote) => void
  /** Only one of all marks can be reached with the Tab key. */
  isStop: boolean
  onFocus: () => void
}

/** A moment that somebody wrote about, on the film's bar. */
export function TimeNoteMark({ note, authorName, durationMs, onPick, isStop, onFocus }: TimeNoteMarkProps) {
  const { t } = useI18nNamespace('cinema')
  const time = formatPlaybackTime(note.mediaTsMs)
  const label = authorName
    ? t('notes.markOf', { name: authorName, sfx: genitiveSuffix(authorName), time })
    : t('notes.mark', { time })
  return (
    <Tooltip content={note.preview ? `${label} — ${note.preview}` : label}>
      <button
        type="button"
        aria-label={label}
        tabIndex={isStop ? 0 : -1}
        className="cin-mark"
        style={{ left: `${Math.min(100, (note.mediaTsMs / durationMs) * 100)}%` }}
        onFocus={onFocus}
        onClick={() => onPick(note)}
      />
    </Tooltip>
  )
}
