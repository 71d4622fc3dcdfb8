/*
 * Shows the notes about one target, with a form above them to add another. The target's type and
 * id run through everything: they select the query, name the unsent text and form the key that is
 * refreshed after a note is added or deleted. Both writes change what is on screen only after they
 * succeed, so a failure leaves the typed text and the listed note in place.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { StaffNote } from '@kelva/contract/staff/accounts'
import { STAFF_NOTE_MAX, type StaffNoteTarget } from '@kelva/contract/staff/choices'
import { Button, IconButton, TextArea } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { useUnsentText } from '../../../shell/parts/useUnsentText'
import { StaffData, StaffPanel, StaffPersonChip, staffQueryKeys, useStaffAction, useStaffI18n } from '../kit'
import { addNote, deleteNote, useStaffNotes } from './api'
import '../kit/staffLists.css'
import './notes.css'

interface StaffNotesPanelProps {
  targetType: StaffNoteTarget
  targetId: Snowflake
}

/** The staff's notes for each other about an account or a community. */
export function StaffNotesPanel(target: StaffNotesPanelProps) {
  const { t } = useStaffI18n()
  // The form gets the whole target and builds the same query key from it as the list below. If the
  // two keys differed, a saved note would not show up through the refresh.
  const { targetType, targetId } = target
  const query = useStaffNotes(targetType, targetId)
  return (
    <StaffPanel
      title={t('notes.title')}
      description={t('notes.help')}
      titleId={`staff-notes-${targetId}`}
      testId="staff-notes"
    >
      <NoteForm {...target} />
      <StaffData query={query} rows={2} avatars>
        {({ items }) =>
          items.length > 0 ? (
            <ul className="staff-lines">
              {items.map((note) => (
                <NoteItem key={note.id} note={note} list={staffQueryKeys.notes(targetType, targetId)} />
              ))}
            </ul>
          ) : (
            <p className="qv-t-sm qv-c-3">{t('notes.empty')}</p>
          )
        }
      </StaffData>
    </StaffPanel>
  )
}

function NoteForm({ targetType, targetId }: StaffNotesPanelProps) {
  const { t } = useStaffI18n()
  const { isBusy, run } = useStaffAction()
  // The type and the id are both part of the name, so unsent text about a user with id 7 stays
  // apart from text about a community with id 7.
  const [text, setText] = useUnsentText(`staff note ${targetType} ${targetId}`)
  // Only this trimmed copy is sent and checked for being empty. The field keeps the text as typed,
  // so that spaces don't vanish while someone is writing.
  const body = text.trim()

  function submit(event: FormEvent) {
    event.preventDefault()
    // The button is already disabled without a body; this also stops a submit event that reaches
    // the form in another way.
    if (!body) return
    // The callback compares the field with the text as it was on submitting. If "A" was sent and
    // the field still holds "A", it is emptied; if it now holds "A b", all of it stays.
    void run(() => addNote(targetType, targetId, body), {
      done: () => {
        // Text typed meanwhile is the next note.
        setText((current) => (current === text ? '' : current))
        return null
      },
      refresh: [staffQueryKeys.notes(targetType, targetId)],
    })
  }

  return (
    <form className="staff-note-form" onSubmit={submit}>
      <TextArea
        label={t('notes.add')}
        value={text}
        maxLength={STAFF_NOTE_MAX}
        counter
        rows={2}
        data-testid="staff-note-input"
        onChange={(event) => setText(event.target.value)}
      />
      <Button type="submit" size="sm" variant="secondary" disabled={!body} loading={isBusy}>
        {t('notes.save')}
      </Button>
    </form>
  )
}

const NoteItem = recordRow(function NoteItem({ note, list }: { note: StaffNote; list: readonly unknown[] }) {
  const { t } = useStaffI18n()
  const { run } = useStaffAction()
  // Set only after the server has accepted the deletion, so a refused one leaves the note visible.
  // All hooks must stay above the early return below, since React needs the same hooks on every
  // render.
  const [isDeleted, setIsDeleted] = useState(false)
  // The list is updated a moment later; until then the note must not be deleted twice.
  if (isDeleted) return null

  // The refresh uses the key handed down by the panel, so the row needn't know which target it
  // belongs to.
  const remove = () =>
    run(() => deleteNote(note.id), {
      done: () => {
        setIsDeleted(true)
        return t('notes.deleted')
      },
      refresh: [list],
    })
  return (
    <li className="staff-note">
      <div className="staff-note-head">
        <StaffPersonChip user={note.author} />
        <span className="qv-t-caption qv-c-3">
          <RelativeTime date={note.createdAt} />
        </span>
        {note.canDelete && (
          <IconButton
            size="sm"
            icon="delete"
            label={t('notes.delete')}
            // The next note moves up, so the second click of a double click would delete it.
            onClick={({ detail }) => detail < 2 && void remove()}
          />
        )}
      </div>
      <p className="qv-t-sm">{note.body}</p>
    </li>
  )
}, 'li')
