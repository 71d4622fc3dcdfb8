/*
 * Draws a mark on the bar for each note in the salon store and keeps one of them reachable with
 * Tab. Arrow, Home and End keys bubble up from the marks to the container, which moves the focus;
 * the mark's own focus handler then records the new stop.
 */
import type { SalonNote } from '@kelva/contract/cinema'
import { focusItem } from '@kelva/ui/rovingFocus'
import { type KeyboardEvent, useMemo, useState } from 'react'
import { useSalonStore } from '../salonStore'
import { TimeNoteMark } from './TimeNoteMark'

interface TimeNotesProps {
  durationMs: number
  onPick: (note: SalonNote) => void
}

/** All notes of the film. There can be hundreds: the Tab key stops once, the arrow keys go from one to the next. */
export function TimeNotes({ durationMs, onPick }: TimeNotesProps) {
  const notes = useSalonStore((state) => state.notes)
  const members = useSalonStore((state) => state.members)
  const names = useMemo(() => new Map(members.map(({ user }) => [user.id, user.displayName])), [members])
  const [focused, setFocused] = useState(0)
  // The list can shrink below the remembered index: with 8 remembered and 3 notes left, the last
  // mark, 2, becomes the stop.
  const stop = Math.min(focused, notes.length - 1)

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    // Other keys find no entry and keep their normal effect.
    const next = { ArrowRight: stop + 1, ArrowLeft: stop - 1, Home: 0, End: notes.length - 1 }[event.key]
    if (next === undefined || !(event.target instanceof Element)) return
    event.preventDefault()
    focusItem(event.target, next)
  }

  return (
    <div className="cin-marks" onKeyDown={onKeyDown}>
      {notes.map((note, index) => (
        <TimeNoteMark
          key={note.messageId}
          note={note}
          authorName={note.authorId === null ? undefined : names.get(note.authorId)}
          durationMs={durationMs}
          onPick={onPick}
          isStop={index === stop}
          onFocus={() => setFocused(index)}
        />
      ))}
    </div>
  )
}
