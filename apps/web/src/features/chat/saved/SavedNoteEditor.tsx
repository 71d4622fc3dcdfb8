/*
 * Shows the user's note on a saved message and lets them change it in place. One nullable text
 * decides the view: null draws the note with a button, and a string, even an empty one, draws the
 * form. Typing goes through write, which also keeps a draft under the message's id; opening the
 * form prefers that draft to the stored note. Enter and the submit button both reach save, which
 * stores the note and then refreshes the saved lists.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, Icon, isComposing, TextArea } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type KeyboardEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAction } from '../../../shell/parts/useAction'
import { useOwnEscape } from '../../../shell/parts/useOwnEscape'
import { useUnsentText } from '../../../shell/parts/useUnsentText'
import { refreshSavedLists } from '../inbox/inboxRows'
import { setSaved } from './savedMessages'
import './saved.css'

const NOTE_LENGTH = 256

interface SavedNoteEditorProps {
  messageId: Snowflake
  channelId: Snowflake
  note: string | null
}

/** The user's own note beside a saved message. */
export function SavedNoteEditor({ messageId, channelId, note }: SavedNoteEditorProps) {
  const { t } = useTranslation('notifications')
  const { isBusy, run } = useAction()
  const queryClient = useQueryClient()
  /** Null while the note is only shown. */
  const [text, setText] = useState<string | null>(null)
  /** What was typed, for when the message is closed and opened again. */
  const [unsent, setUnsent] = useUnsentText(`saved note ${messageId}`)
  const form = useRef<HTMLFormElement>(null)
  // Escape gives the text up just as Cancel does, and like that button it does nothing while a
  // save is running.
  useOwnEscape(text !== null, form, () => !isBusy && write(null))

  // Keeps the shown text and the draft in step. Null closes the form and empties the draft, so the
  // next opening starts from the stored note.
  function write(next: string | null) {
    setText(next)
    setUnsent(next ?? '')
  }

  function save() {
    if (text === null) return
    const send = async () => {
      // A blank note is sent as null, which clears the stored one; undefined would leave the old
      // note in place.
      await setSaved(messageId, channelId, true, text.trim() || null)
      await refreshSavedLists(queryClient)
    }
    void run(send, {
      done() {
        // Text typed meanwhile still has to be saved.
        setText((now) => (now === text ? null : now))
        setUnsent((now) => (now === text ? '' : now))
        return t('savedPage.noteSaved')
      },
    })
  }

  function onKeyDown(event: KeyboardEvent) {
    // Shift+Enter stays a line break, and an Enter that belongs to an input method's composition
    // must not send a half-written word.
    if (event.key !== 'Enter' || event.shiftKey || isComposing(event)) return
    event.preventDefault()
    save()
  }

  if (text === null) {
    return (
      <div className="saved-note">
        {note && (
          <p>
            <Icon name="edit" size={14} />
            {note}
          </p>
        )}
        <Button size="sm" variant="ghost" icon="edit" onClick={() => setText(unsent || (note ?? ''))}>
          {t(note ? 'savedPage.editNote' : 'savedPage.addNote')}
        </Button>
      </div>
    )
  }
  return (
    <form
      ref={form}
      className="saved-note is-editing"
      onSubmit={(event) => {
        event.preventDefault()
        save()
      }}
    >
      <TextArea
        rows={2}
        aria-label={t('savedPage.note')}
        placeholder={t('savedPage.notePlaceholder')}
        maxLength={NOTE_LENGTH}
        counter
        autoFocus
        onFocus={({ currentTarget: area }) => area.setSelectionRange(area.value.length, area.value.length)}
        value={text}
        onChange={(event) => write(event.target.value)}
        onKeyDown={onKeyDown}
      />
      <div className="saved-note-acts">
        <Button size="sm" variant="ghost" disabled={isBusy} onClick={() => write(null)}>
          {t('savedPage.cancel')}
        </Button>
        <Button size="sm" type="submit" loading={isBusy}>
          {t('savedPage.saveNote')}
        </Button>
      </div>
    </form>
  )
}
