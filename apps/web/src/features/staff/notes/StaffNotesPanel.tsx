import type { Snowflake } from '@kelva/contract/records'
import type { StaffNote } from '@kelva/contract/staff/accounts'
import { STAFF_NOTE_MAX, type StaffNoteTarget } from '@kelva/contract/staff/choices'
import { Button, IconButton, TextArea, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type FormEvent, useState } from 'react'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { RelativeTime } from '../../../shell/parts/dates'
import { useUnsentText } from '../../../shell/parts/useUnsentText'
import { StaffData, StaffPanel, StaffPersonChip, staffQueryKeys, useStaffErrorText, useStaffI18n } from '../kit'
import { addNote, deleteNote, useStaffNotes } from './api'
import '../kit/staffLists.css'
import './notes.css'

interface StaffNotesPanelProps {
  targetType: StaffNoteTarget
  targetId: Snowflake
}

/** What the staff want the next of them to know about an account or a community. */
export function StaffNotesPanel({ targetType, targetId }: StaffNotesPanelProps) {
  const { t } = useStaffI18n()
  const query = useStaffNotes(targetType, targetId)
  const change = useNoteChange(targetType, targetId)
  return (
    <StaffPanel
      title={t('notes.title')}
      description={t('notes.help')}
      titleId={`staff-notes-${targetId}`}
      testId="staff-notes"
    >
      <NoteForm
        place={`staff note ${targetType} ${targetId}`}
        onAdd={(body) => change(() => addNote(targetType, targetId, body))}
      />
      <StaffData query={query} rows={2} avatars>
        {({ items }) =>
          items.length > 0 ? (
            <ul className="staff-lines">
              {items.map((note) => (
                <NoteItem
                  key={note.id}
                  note={note}
                  onDelete={() => change(() => deleteNote(note.id), t('notes.deleted'))}
                />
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

/** Gives the function that makes a change and tells how it went; true once it is made. */
function useNoteChange(targetType: StaffNoteTarget, targetId: Snowflake) {
  const { toast } = useToast()
  const queryClient = useQueryClient()
  const errorText = useStaffErrorText()
  return async (write: () => Promise<unknown>, done?: string): Promise<boolean> => {
    try {
      await write()
    } catch (error) {
      toast({ tone: 'error', title: errorText(error) })
      return false
    } finally {
      // After a failure too: a colleague was faster, or the change was made and its answer got lost.
      void queryClient.invalidateQueries({ queryKey: staffQueryKeys.notes(targetType, targetId) })
      void queryClient.invalidateQueries({ queryKey: ['staff', 'audit'] })
    }
    if (done) toast({ tone: 'success', title: done })
    return true
  }
}

function NoteForm({ place, onAdd }: { place: string; onAdd: (body: string) => Promise<boolean> }) {
  const { t } = useStaffI18n()
  const { isBusy, run } = useOneAtATime()
  const [text, setText] = useUnsentText(place)
  const body = text.trim()

  function submit(event: FormEvent) {
    event.preventDefault()
    if (!body) return
    void run(async () => {
      // What was written meanwhile is the next note.
      if (await onAdd(body)) setText((current) => (current === text ? '' : current))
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

function NoteItem({ note, onDelete }: { note: StaffNote; onDelete: () => Promise<boolean> }) {
  const { t } = useStaffI18n()
  const { run } = useOneAtATime()
  const [isDeleted, setIsDeleted] = useState(false)
  // The list follows a moment later; until then nobody deletes it twice.
  if (isDeleted) return null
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
            // The next note moves up; the second click of a double click would delete it.
            onClick={({ detail }) => detail < 2 && void run(async () => setIsDeleted(await onDelete()))}
          />
        )}
      </div>
      <p className="qv-t-sm">{note.body}</p>
    </li>
  )
}
